import type { CronJob } from "#kube/kinds/cron-job/cron-job.ts";

/** When a cron job runs next, as an ISO text. Nothing for one that is suspended. */
export const getNextExecution = (cronJob: CronJob): string | undefined =>
  cronJob.isSuspended() ? undefined : cronJob.getNextExecutionTime();
