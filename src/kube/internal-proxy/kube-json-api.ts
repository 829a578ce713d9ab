import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  logErrorInjectionToken,
  logInfoInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import { isDevelopmentInjectionToken } from "#core/platform/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { KubeApi } from "#kube/api/kube-api.ts";
import { KubeJsonApi } from "#kube/api/kube-json-api.ts";
import {
  createKubeApiForClusterInjectionToken,
  fetchFromClusterInjectionToken,
  kubeJsonApiInjectionToken,
} from "./contracts.ts";
import { getJsonApiDependencies } from "./json-api-dependencies.ts";

export const kubeJsonApiInjectable = getInjectable({
  id: "kube-json-api",
  injectionToken: kubeJsonApiInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) =>
    new KubeJsonApi(
      getJsonApiDependencies(di, di.inject(fetchFromClusterInjectionToken, clusterId)),
      // The address is only for logs: each process has its own way to the cluster.
      { serverAddress: `https://${clusterId}`, debug: di.inject(isDevelopmentInjectionToken) },
    ),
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
