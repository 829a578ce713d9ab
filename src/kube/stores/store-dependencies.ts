import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  logDebugInjectionToken,
  logErrorInjectionToken,
  logInfoInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import {
  isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
  namespacesToFetchInjectionToken,
} from "#kube/namespaces/contracts.ts";
import type { KubeObjectStoreDependencies } from "./base-store.ts";
import type { NamespacedKubeObjectStoreDependencies } from "./namespaced-store.ts";

/** What every store of a cluster is made with. */
export const storeDependenciesInjectable = getInjectable({
  id: "kube-object-store-dependencies",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string): KubeObjectStoreDependencies => ({
    clusterId,
    logDebug: di.inject(logDebugInjectionToken),
    logInfo: di.inject(logInfoInjectionToken),
    logWarning: di.inject(logWarningInjectionToken),
    logError: di.inject(logErrorInjectionToken),
    setTimer: di.inject(setControlledTimeoutInjectionToken),
  }),
});

export const namespacedStoreDependenciesInjectable = getInjectable({
  id: "namespaced-kube-object-store-dependencies",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string): Promise<NamespacedKubeObjectStoreDependencies> => ({
    ...di.inject(storeDependenciesInjectable, clusterId),
    isLoadingAll: di.inject(
      isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
      clusterId,
    ),
    selectedNamespaces: await di.inject(namespacesToFetchInjectionToken, clusterId),
  }),
});
