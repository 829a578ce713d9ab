import type { Job } from "./job.ts";

/** How a job ended, or how it does until then: "Complete", "Running" */
export const getJobStatusText = (job: Job): string =>
  job.getCondition()?.type ?? (job.status?.active ? "Running" : "Pending");
