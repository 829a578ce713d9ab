/*
 * Sets up the details of a cron job: its schedule and policies as rows, then the jobs it owns,
 * then the pod template of those jobs. The jobs are looked up by the cron job's id and namespace
 * in the cluster of the tab. Rows whose value is missing in the spec or status get undefined, or a
 * default where one is written here.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { formatLocalDate } from "#core/utilities/texts/dates.ts";
import { type CronJob, cronJobKindBunch } from "#kube/kinds/cron-job/cron-job.ts";
import type { Job } from "#kube/kinds/job/job.ts";
import { getJobStatusText } from "#kube/kinds/job/job-status-text.ts";
import { ownedJobsForInjectionToken } from "#kube/kinds/job/owned-jobs.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemKubeObjectTable,
} from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { KubeResourceTimestamp } from "#resources/details/page/texts.tsx";
import { getTemplateSection } from "#resources/details/workloads/page/pod-template.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { getNextExecution } from "./next-execution.ts";

const columns: readonly DetailItemColumn<Job>[] = [
  {
    id: "completions",
    header: "Completions",
    size: 110,
    // Finished against wanted completions, such as "1/3".
    renderValue: (job) => `${job.getCompletions()}/${job.getDesiredCompletions()}`,
  },
  {
    id: "status",
    header: "Status",
    size: 100,
    // The cell is an element, which has no order of its own, so sorting goes by the plain status
    // text instead.
    renderValue: (job) => <StatusText status={getJobStatusText(job)} />,
    getSortValue: getJobStatusText,
  },
];

/**
 * The rest of the props, without the object, is passed on to the table, as its rows are jobs and
 * not the cron job.
 */
const Jobs = observer(({ object, ...tab }: DetailsProps) => {
  const getJobs = useInject(ownedJobsForInjectionToken, { clusterId: tab.clusterId });
  // Newest first. The copy that toSorted makes matters, as sorting in place would reorder the
  // array that get hands out.
  const jobs = getJobs({ ownerId: object.getId(), namespace: object.getNs() ?? "" })
    .get()
    .toSorted((one, other) => other.getCreationTimestamp() - one.getCreationTimestamp());

  return jobs.length === 0 ? (
    <NoItemsDetailItem>No jobs</NoItemsDetailItem>
  ) : (
    <DetailItemKubeObjectTable objects={jobs} columns={columns} {...tab} />
  );
});

/**
 * The schedule and time zone are joined by a space, and the filter drops a missing zone: "0 5 * *
 * *" with "Europe/Berlin" reads "0 5 * * * Europe/Berlin". A schedule that never runs is put in
 * brackets after "never". The history limits fall back to 3 and 1, the defaults of Kubernetes
 * itself.
 */
export const cronJobDetailsInjectable = getKindDetails(cronJobKindBunch, {
  firstRows: [
    [
      "Schedule",
      ({ object }) =>
        [
          object.isNeverRun() ? `never (${object.getSchedule()})` : object.getSchedule(),
          object.spec.timeZone,
        ]
          .filter(Boolean)
          .join(" "),
    ],
    ["Suspend", ({ object }) => (object.isSuspended() ? "Yes" : "No")],
  ],
  rows: [
    [
      "Last Schedule",
      ({ object: { status } }) =>
        status?.lastScheduleTime && <KubeResourceTimestamp timestamp={status.lastScheduleTime} />,
    ],
    [
      "Next Execution",
      ({ object }) => {
        // Undefined for a suspended cron job, in which case there is no date to format.
        const next = getNextExecution(object);

        return next && formatLocalDate(next);
      },
    ],
    ["Concurrency Policy", ({ object }) => object.spec.concurrencyPolicy],
    [
      "Starting Deadline",
      ({ object: { spec } }) => spec.startingDeadlineSeconds && `${spec.startingDeadlineSeconds}s`,
    ],
    [
      "History",
      ({ object: { spec } }) =>
        `${spec.successfulJobsHistoryLimit ?? 3} successful, ${spec.failedJobsHistoryLimit ?? 1} failed jobs`,
    ],
  ],
  sections: [
    { title: "Jobs", orderNumber: 10, Component: Jobs },
    getTemplateSection((cronJob: CronJob) => cronJob.spec.jobTemplate?.spec?.template ?? {}),
  ],
});
