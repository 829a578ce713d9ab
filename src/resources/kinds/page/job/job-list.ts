/*
 * Declares the list of jobs from their table kind, class and store, with warnings turned on. The
 * table id and column token exported below are read from the finished bunch.
 */
import { Job, jobStoreInjectionToken } from "#kube/kinds/job/job.ts";
import { getJobStatusText } from "#kube/kinds/job/job-status-text.ts";
import { jobsTableKind } from "#resources/kinds/table-kinds.ts";
import { ageColumn, ownersColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getTimeColumn } from "#resources/lists/page/value-columns.tsx";

/**
 * Completions puts the reached count before the desired one, as in "2/5". The finish column reads
 * completionTime, which is undefined while a job runs.
 */
export const jobBunch = getKindList({
  id: jobsTableKind,
  kindClass: Job,
  storeInjectionToken: jobStoreInjectionToken,
  hasWarnings: true,
  columns: [
    ["Completions", 110, (job) => `${job.getCompletions()}/${job.getDesiredCompletions()}`],
    getStatusColumn(getJobStatusText, { size: 110 }),
    getTimeColumn("Finished", (job: Job) => job.status?.completionTime),
    ownersColumn,
    ageColumn,
    ["Images", 180, (job) => job.getImages()],
  ],
});

export const jobTableId = jobBunch.kind;
export const jobColumnInjectionToken = jobBunch.contributables.columnInjectionToken;
