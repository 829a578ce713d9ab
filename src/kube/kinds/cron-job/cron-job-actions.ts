/*
 * Declares three injectable actions on a cron job in a given cluster: getting it, suspending it
 * and resuming it. Each injects the cluster's cron job API and answers with a Result.
 */
import { type Result, result } from "#core/utilities/results/result.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import { declareAction, expectFound } from "../declare-action.ts";
import { type CronJob, cronJobApiInjectionToken } from "./cron-job.ts";

/** Takes the descriptor itself, where other kinds take a request with one. */
export const gettingOfCronJob = declareAction("get-cron-job-by-descriptor", (di, clusterId) => {
  const api = di.inject(cronJobApiInjectionToken, clusterId);

  // A Result that holds undefined becomes a failure here, so a success does have a cron job in it.
  return async (desc: ResourceDescriptor): Promise<Result<CronJob>> =>
    expectFound(`Missing CronJob "${desc.name}" in namespace "${desc.namespace}"`)(
      await api.getV2({ desc }),
    );
});
export const getCronJobInjectionToken = gettingOfCronJob.injectionToken;

/**
 * Suspending and resuming differ in their id and this one flag. The patch names just that field,
 * and the API's answer is dropped on success while a failure is passed on.
 */
const declareSuspending = (id: string, suspend: boolean) =>
  declareAction(id, (di, clusterId) => {
    const api = di.inject(cronJobApiInjectionToken, clusterId);

    return async (desc: ResourceDescriptor): Promise<Result<undefined>> =>
      result.map(await api.patchV2({ desc, data: { spec: { suspend } } }), () => undefined);
  });

export const suspendingOfCronJob = declareSuspending("suspend-cron-job", true);
export const suspendCronJobInjectionToken = suspendingOfCronJob.injectionToken;

export const resumingOfCronJob = declareSuspending("resume-cron-job", false);
export const resumeCronJobInjectionToken = resumingOfCronJob.injectionToken;
