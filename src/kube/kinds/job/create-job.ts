/*
 * Creates a job in a given cluster and answers with a result that holds the created job or the
 * failure.
 */
import type { Job as Manifest } from "kubernetes-types/batch/v1.d.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import { declareAction, expectFound } from "../declare-action.ts";
import { type Job, jobApiInjectionToken } from "./job.ts";

type CreateRequest = {
  readonly data: Omit<Manifest, "metadata"> & { readonly metadata: ResourceDescriptor };
  readonly init?: RequestInit;
};

export const creatingOfJob = declareAction("create-job", (di, clusterId) => {
  const api = di.inject(jobApiInjectionToken, clusterId);

  return async ({ data, init }: CreateRequest): Promise<Result<Job>> => {
    // The descriptor is taken from the manifest's own metadata, so the place of the request and
    // its body can't name different jobs.
    const { name, namespace } = data.metadata;

    return expectFound(`Failed to create Job "${name}"`)(
      await api.createV2({ desc: { name, namespace }, data, init }),
    );
  };
});

export const createJobInjectionToken = creatingOfJob.injectionToken;
