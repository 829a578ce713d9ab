/*
 * Puts together what stores need from the container, by cluster id. The first injectable serves
 * stores of any kind, with logging, a timer and the question whether a kind may be listed. The
 * second spreads the first and adds what concerns namespaces. It is asynchronous, so whoever
 * injects it has to await it.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  logDebugInjectionToken,
  logErrorInjectionToken,
  logInfoInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterKnownResourcesInjectionToken,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import {
  isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
  namespacesToFetchInjectionToken,
} from "#kube/namespaces/contracts.ts";
import type { KubeObjectStoreDependencies } from "./base-store.ts";
import type { NamespacedKubeObjectStoreDependencies } from "./namespaced-store.ts";

/** The name by which clusters are known to serve what an API asks for: "/apis/apps/deployments" */
export const getServedName = ({ apiPrefix, apiGroup, apiResource }: KubeApi): string =>
  [apiPrefix, apiGroup, apiResource].filter(Boolean).join("/");

/** The dependencies of every store of a cluster. */
export const storeDependenciesInjectable = getInjectable({
  id: "kube-object-store-dependencies",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    // Both are injected once per cluster, but asked on each call of mayList.
    const knownResources = di.inject(clusterKnownResourcesInjectionToken, clusterId);
    const resourcesToShow = di.inject(clusterResourcesToShowInjectionToken, clusterId);

    return {
      clusterId,
      logDebug: di.inject(logDebugInjectionToken),
      logInfo: di.inject(logInfoInjectionToken),
      logWarning: di.inject(logWarningInjectionToken),
      logError: di.inject(logErrorInjectionToken),
      setTimer: di.inject(setControlledTimeoutInjectionToken),
      mayList: (api: KubeApi) => {
        // Empty parts are left out of the name, so "/api", "" and "pods" give "/api/pods", without
        // a doubled slash.
        const name = getServedName(api);

        // Only a kind that is known and yet not to be shown is held back. One that the cluster is
        // not known to serve may be listed, so a store can still ask the server for it.
        return !knownResources.has(name) || resourcesToShow.has(name);
      },
    } satisfies KubeObjectStoreDependencies;
  },
});

export const namespacedStoreDependenciesInjectable = getInjectable({
  id: "namespaced-kube-object-store-dependencies",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The cluster id is passed on to each injection, as one without it would mix the namespaces of
  // different clusters.
  instantiate: async (di, clusterId: string): Promise<NamespacedKubeObjectStoreDependencies> => ({
    ...di.inject(storeDependenciesInjectable, clusterId),
    isLoadingAll: di.inject(
      isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
      clusterId,
    ),
    allowedNamespaces: di.inject(clusterAllowedNamespacesInjectionToken, clusterId),
    selectedNamespaces: await di.inject(namespacesToFetchInjectionToken, clusterId),
  }),
});
