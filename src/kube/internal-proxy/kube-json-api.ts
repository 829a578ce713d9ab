import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { createNodeFetchHeadersInjectionToken } from "#core/fetch/contracts.ts";
import {
  logErrorInjectionToken,
  loggerInjectionToken,
  logInfoInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import { isDevelopmentInjectionToken } from "#core/platform/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { KubeApi } from "#kube/api/kube-api.ts";
import { KubeJsonApi } from "#kube/api/kube-json-api.ts";
import {
  createKubeApiForClusterInjectionToken,
  fetchFromClusterInjectionToken,
  kubeJsonApiInjectionToken,
} from "./contracts.ts";

export const kubeJsonApiInjectable = getInjectable({
  id: "kube-json-api",
  injectionToken: kubeJsonApiInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);

    const fetch = (address: string, init?: RequestInit) => {
      const { pathname, search } = new URL(address);

      return fetchFromCluster(pathname + search, init);
    };

    return new KubeJsonApi(
      {
        // Answers of every status pass: the client reads what the cluster says of a failure.
        fetch: withTryForResult(async (address: string, init?: RequestInit) => {
          const response = await fetch(address, init);
          const { ok, status, statusText, headers } = response;

          return {
            ok,
            status,
            statusText,
            headers,
            text: withTryForResult(() => response.text()),
          };
        }),
        legacyFetch: fetch,
        createNodeFetchHeaders: di.inject(createNodeFetchHeadersInjectionToken),
        logger: di.inject(loggerInjectionToken),
      },
      // Only for logs: each process has its own way to the cluster.
      { serverAddress: `https://${clusterId}`, debug: di.inject(isDevelopmentInjectionToken) },
    );
  },
});

export const createKubeApiForClusterInjectable = getInjectable({
  id: "create-kube-api-for-cluster",
  injectionToken: createKubeApiForClusterInjectionToken,
  instantiate: (di) => {
    const dependencies = {
      logError: di.inject(logErrorInjectionToken),
      logInfo: di.inject(logInfoInjectionToken),
      logWarn: di.inject(logWarningInjectionToken),
      setControlledTimeout: di.inject(setControlledTimeoutInjectionToken),
    };

    return (clusterId, objectConstructor, ApiClass = KubeApi, options = {}) =>
      new ApiClass(
        { ...dependencies, maybeKubeApi: di.inject(kubeJsonApiInjectionToken, clusterId) },
        { objectConstructor, ...options },
      );
  },
});
