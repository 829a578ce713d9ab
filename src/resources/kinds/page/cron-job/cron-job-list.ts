/*
 * Builds the list page of cron jobs, with warnings turned on, and hands out its kind and its
 * tokens for columns, tab and navigation. The status is derived from the suspension alone, and the
 * next execution comes from the same helper that the details use.
 */
import { formatLocalDate } from "#core/utilities/texts/dates.ts";
import { type CronJob, cronJobKindBunch } from "#kube/kinds/cron-job/cron-job.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getTimeColumn, toListColumn } from "#resources/lists/page/value-columns.tsx";
import { getNextExecution } from "./next-execution.ts";

export const cronJobBunch = getKindList(cronJobKindBunch, {
  hasWarnings: true,
  columns: [
    ["Schedule", 120, (cronJob) => cronJob.getSchedule()],
    getStatusColumn((cronJob: CronJob) => (cronJob.isSuspended() ? "Suspended" : "Active"), {
      size: 100,
    }),
    ["Active", 70, (cronJob) => cronJob.status?.active?.length ?? 0],
    getTimeColumn("Last Schedule", (cronJob: CronJob) => cronJob.status?.lastScheduleTime),
    {
      ...toListColumn<CronJob>([
        "Next Execution",
        220,
        (cronJob) => {
          // Shown as a local date but sorted by the ISO text, through the sorting callback below:
          // formatted dates need not sort by time. A suspended cron job has neither.
          const next = getNextExecution(cronJob);

          return next && formatLocalDate(next);
        },
      ]),
      sortingCallback: getNextExecution,
    },
    ["Time Zone", 120, (cronJob) => cronJob.spec.timeZone],
  ],
});

/**
 * The first two names stand for the same kind.
 */
export const {
  kind: cronJobTableId,
  kind: cronJobsTableKind,
  columnInjectionToken: cronJobColumnInjectionToken,
  showTabBunch: showCronJobsTabBunch,
  showTabInjectionToken: showCronJobsTabInjectionToken,
  navigationTargetKind: cronJobsNavigationTargetKind,
  navigateToInjectionToken: navigateToCronJobsInjectionToken,
} = cronJobBunch;
