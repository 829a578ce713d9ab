/*
 * Declares both the list and the details of jobs from one kind bunch. The list bunch is built
 * first, and its tokens are then exported under names for this kind. List and details share
 * getJobStatusText for the status and getFinishTime for the end of a job, so a change to either
 * helper shows in both places.
 */
import { formatDuration } from "#core/utilities/texts/durations.ts";
import { type Job, jobKindBunch } from "#kube/kinds/job/job.ts";
import { getJobStatusText } from "#kube/kinds/job/job-status-text.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { KubeResourceTimestamp } from "#resources/details/page/texts.tsx";
import {
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";
import { ageColumn, ownersColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn, StatusText } from "#resources/lists/page/status-text.tsx";
import { getTimeColumn } from "#resources/lists/page/value-columns.tsx";

/**
 * The explicit Job type in the finish column is needed because getTimeColumn is called on its own
 * and can't infer the item type from the list around it.
 */
export const jobBunch = getKindList(jobKindBunch, {
  hasWarnings: true,
  columns: [
    ["Completions", 110, (job) => `${job.getCompletions()}/${job.getDesiredCompletions()}`],
    getStatusColumn(getJobStatusText, { size: 110 }),
    getTimeColumn("Finished", (job: Job) => job.getFinishTime()),
    ownersColumn,
    ageColumn,
    ["Images", 140, (job) => job.getImages()],
  ],
});

/**
 * One kind value is exported under two names, as table id and as table kind, so both stay equal.
 */
export const {
  kind: jobTableId,
  kind: jobsTableKind,
  columnInjectionToken: jobColumnInjectionToken,
  showTabBunch: showJobsTabBunch,
  showTabInjectionToken: showJobsTabInjectionToken,
  navigationTargetKind: jobsNavigationTargetKind,
  navigateToInjectionToken: navigateToJobsInjectionToken,
} = jobBunch;

/**
 * Optional fields are passed on as they are, so unset ones arrive as undefined. "Removed after"
 * tests for undefined and not for truthiness, since a time to live of 0 is valid and should read
 * "0s".
 */
export const jobDetailsInjectable = getKindDetails(jobKindBunch, {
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
      ({ object }) => {
        // A job that no controller has handled yet may lack a status, and the empty object keeps
        // the destructuring from throwing.
        const { startTime } = object.status ?? {};
        // Same source as the Finished column of the list; the Completed row above reads
        // status.completionTime instead.
        const finishTime = object.getFinishTime();

        // Both ends must be known, so a running job has no duration. A start at 08:00:00 and an
        // end at 08:02:00 give 120000 milliseconds.
        return (
          startTime && finishTime && formatDuration(Date.parse(finishTime) - Date.parse(startTime))
        );
      },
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
