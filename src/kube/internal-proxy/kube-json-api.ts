import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import {
  logErrorInjectionToken,
  logInfoInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import { isDevelopmentInjectionToken } from "#core/platform/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { KubeApi, type KubeApiDependencies } from "#kube/api/kube-api.ts";
import { KubeJsonApi } from "#kube/api/kube-json-api.ts";
import {
  createKubeApiForClusterInjectionToken,
  fetchFromClusterInjectionToken,
  kubeJsonApiInjectionToken,
  kubeMetadataApiInjectionToken,
} from "./contracts.ts";
import { getJsonApiDependencies } from "./json-api-dependencies.ts";

type FetchPath = (path: string, init?: RequestInit) => Promise<Response>;

const createJsonApi = (di: Di, clusterId: string, fetchPath: FetchPath) =>
  new KubeJsonApi(
    getJsonApiDependencies(di, fetchPath),
    // The address is only for logs: each process has its own way to the cluster.
    { serverAddress: `https://${clusterId}`, debug: di.inject(isDevelopmentInjectionToken) },
  );

export const kubeJsonApiInjectable = getInjectable({
  id: "kube-json-api",
  injectionToken: kubeJsonApiInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) =>
    createJsonApi(di, clusterId, di.inject(fetchFromClusterInjectionToken, clusterId)),
});

/** The server wants to be asked for a list of them, or, in a watch, for each. */
const getMetadataType = (path: string) =>
  /[?&]watch=/.test(path) ? "PartialObjectMetadata" : "PartialObjectMetadataList";

export const kubeMetadataApiInjectable = getInjectable({
  id: "kube-metadata-api",
  injectionToken: kubeMetadataApiInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);

    return createJsonApi(di, clusterId, (path, init = {}) => {
      const headers = new Headers(init.headers);
      headers.set(
        "accept",
        `application/json;as=${getMetadataType(path)};g=meta.k8s.io;v=v1,application/json`,
      );

      return fetchFromCluster(path, { ...init, headers });
    });
  },
});

export const getKubeApiDependencies = (di: Di): KubeApiDependencies => ({
  logError: di.inject(logErrorInjectionToken),
  logInfo: di.inject(logInfoInjectionToken),
  logWarn: di.inject(logWarningInjectionToken),
  setControlledTimeout: di.inject(setControlledTimeoutInjectionToken),
});

export const createKubeApiForClusterInjectable = provide(
  createKubeApiForClusterInjectionToken,
  (di) => {
    const dependencies = getKubeApiDependencies(di);

    return (clusterId, objectConstructor, ApiClass = KubeApi, options = {}) =>
      new ApiClass(
        { ...dependencies, maybeKubeApi: di.inject(kubeJsonApiInjectionToken, clusterId) },
        { objectConstructor, ...options },
      );
  },
);
