/*
 * Turns a cluster's JSON API, whose calls resolve to results, into one function per cluster id
 * that resolves to the plain answer or throws.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { kubeJsonApiInjectionToken } from "#kube/internal-proxy/contracts.ts";

/** Gives what the cluster answers, and rejects when it refuses or can't be reached. */
export type FetchJson = (
  path: string,
  init: { readonly signal: AbortSignal; readonly headers?: Readonly<Record<string, string>> },
  data?: object,
) => Promise<unknown>;

export const fetchJsonInjectable = getInjectable({
  id: "fetch-json-from-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string): FetchJson => {
    const api = di.inject(kubeJsonApiInjectionToken, clusterId);

    // The presence of data alone chooses the method: even an empty object is posted. unwrapResult
    // makes an error of a failed result.
    return async (path, init, data) =>
      unwrapResult(await (data ? api.postV2({ path, init, data }) : api.getV2({ path, init })));
  },
});
