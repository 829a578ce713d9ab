/*
 * Finds the address of a cluster's API from the cluster's id. The id leads to the known cluster,
 * whose kubeconfig path and context name go to a shared function that main implements. What comes
 * back is the address or an error.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { clusterInjectionToken } from "#kube/clusters/contracts.ts";
import { getClusterApiUrlInjectionToken } from "./contracts.ts";

/** Main reads kubeconfigs, and tells windows no more of them than this. */
export const readApiUrlInjectable = getSharedFunction<
  (
    filePath: string,
    contextName: string,
    options?: { readonly signal?: AbortSignal },
  ) => Promise<Result<string>>
>("read-api-url-of-kubeconfig");

export const getClusterApiUrlInjectable = getInjectable({
  id: "get-cluster-api-url",
  injectionToken: getClusterApiUrlInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    const cluster = di.inject(clusterInjectionToken, clusterId);
    const readApiUrl = di.inject(readApiUrlInjectable);

    return async (options?: { readonly signal?: AbortSignal }) => {
      // Looked up at each call, so a cluster that has come, gone or changed its path since the
      // function was made is seen. An unknown id gives an error result and no exception.
      const known = cluster.get();

      return known
        ? readApiUrl(known.kubeConfigPath, known.contextName, options)
        : result.error(new Error(`Cannot find cluster with id="${clusterId}"`));
    };
  },
});
