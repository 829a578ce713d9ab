import { formatDuration } from "#core/utilities/texts/durations.ts";
import { Job } from "#kube/kinds/job/job.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import {
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";

export const jobDetailsInjectable = getKindDetails(Job, {
  firstRows: [
    ["Status", ({ object }) => object.getCondition()?.type ?? "Running"],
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
      "Duration",
      ({ object: { status } }) =>
        status?.startTime &&
        status.completionTime &&
        formatDuration(Date.parse(status.completionTime) - Date.parse(status.startTime)),
    ],
    ["Parallelism", ({ object }) => object.getParallelism()],
    ["Backoff Limit", ({ object }) => object.spec.backoffLimit],
    ...workloadRows,
  ],
  sections: [ownedPodsSection, templateSection],
});
