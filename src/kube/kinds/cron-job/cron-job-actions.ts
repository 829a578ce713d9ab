import { type Result, result } from "#core/utilities/results/result.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import { declareAction } from "../declare-action.ts";
import { cronJobApiInjectionToken } from "./cron-job.ts";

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
