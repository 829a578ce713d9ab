import { Job, jobStoreInjectionToken } from "#kube/kinds/job/job.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const jobBunch = getKindList({
  id: "jobs",
  kindClass: Job,
  storeInjectionToken: jobStoreInjectionToken,
  columns: [
    ["Completions", 110, (job) => `${job.getCompletions()}/${job.getDesiredCompletions()}`],
    ["Condition", 120, (job) => job.getCondition()?.type],
    ["Images", 220, (job) => job.getImages()],
  ],
});

export const jobTableId = jobBunch.kind;
export const jobColumnInjectionToken = jobBunch.contributables.columnInjectionToken;
