/*
 * Declares the details of a job: its status and completions first, then rows read from its status
 * and spec, followed by the rows shared by workloads, its pods and its template. Most rows hand
 * over the bare field, so a field that the cluster hasn't set arrives as undefined.
 */
import { formatDuration } from "#core/utilities/texts/durations.ts";
import { Job } from "#kube/kinds/job/job.ts";
import { getJobStatusText } from "#kube/kinds/job/job-status-text.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { KubeResourceTimestamp } from "#resources/details/page/texts.tsx";
import {
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";

/**
 * Pod counts fall back to 0, so a job without a status reads "0 active, 0 succeeded, 0 failed".
 * Duration needs both times: from 10:00:00 to 10:01:30 it passes 90000 milliseconds to
 * formatDuration. "Removed after" compares with undefined because 0 is a valid setting, meaning
 * removal right after the end, and has to show as "0s".
 */
export const jobDetailsInjectable = getKindDetails(Job, {
  firstRows: [
    ["Status", ({ object }) => <StatusText status={getJobStatusText(object)} />],
    [
      "Completions",
      ({ object }) => `${object.getCompletions()} of ${object.getDesiredCompletions()}`,
    ],
  ],
  rows: [
    [
      "Pods",
      ({ object: { status } }) =>
        `${status?.active ?? 0} active, ${status?.succeeded ?? 0} succeeded, ${status?.failed ?? 0} failed`,
    ],
    [
      "Started",
      ({ object: { status } }) =>
        status?.startTime && <KubeResourceTimestamp timestamp={status.startTime} />,
    ],
    [
      "Completed",
      ({ object: { status } }) =>
        status?.completionTime && <KubeResourceTimestamp timestamp={status.completionTime} />,
    ],
    [
      "Duration",
      ({ object: { status } }) =>
        status?.startTime &&
        status.completionTime &&
        formatDuration(Date.parse(status.completionTime) - Date.parse(status.startTime)),
    ],
    ["Parallelism", ({ object }) => object.getParallelism()],
    ["Completion Mode", ({ object }) => object.spec.completionMode],
    ["Completed Indexes", ({ object: { status } }) => status?.completedIndexes],
    ["Failed Indexes", ({ object: { status } }) => status?.failedIndexes],
    ["Suspend", ({ object }) => object.spec.suspend && "Yes"],
    ["Backoff Limit", ({ object }) => object.spec.backoffLimit],
    [
      "Active Deadline",
      ({ object: { spec } }) => spec.activeDeadlineSeconds && `${spec.activeDeadlineSeconds}s`,
    ],
    [
      "Removed after",
      ({ object: { spec } }) =>
        spec.ttlSecondsAfterFinished !== undefined && `${spec.ttlSecondsAfterFinished}s`,
    ],
    ...workloadRows,
  ],
  sections: [ownedPodsSection, templateSection],
});
