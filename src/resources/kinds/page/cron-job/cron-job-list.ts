import { CronJob, cronJobStoreInjectionToken } from "#kube/kinds/cron-job/cron-job.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const cronJobBunch = getKindList({
  id: "cron-jobs",
  kindClass: CronJob,
  storeInjectionToken: cronJobStoreInjectionToken,
  columns: [
    ["Schedule", 140, (cronJob) => cronJob.getSchedule()],
    ["Suspend", 80, (cronJob) => String(cronJob.isSuspended())],
    ["Active", 70, (cronJob) => cronJob.status?.active?.length ?? 0],
    ["Last schedule", 130, (cronJob) => cronJob.status?.lastScheduleTime],
    ["Next execution", 170, (cronJob) => cronJob.getNextExecutionTime()],
  ],
});

export const cronJobTableId = cronJobBunch.kind;
export const cronJobColumnInjectionToken = cronJobBunch.contributables.columnInjectionToken;
