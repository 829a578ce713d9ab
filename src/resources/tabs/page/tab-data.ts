/*
 * Keeps the cluster and the resource path of each cluster tab in a persisted map and gives others
 * ways to read it. The reactive readers work at once and give undefined until the map has loaded;
 * the asynchronous ones wait for it. The map is shallow, so an entry has to be replaced as a whole
 * for observers to notice. Entries are set where tabs are created and deleted here when a tab
 * closes.
 */
import { computed, observable, runInAction } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { expectDefined, isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  clusterIdOfTabInjectionToken,
  onTabCloseInjectionToken,
} from "#workspace/main-view/contracts.ts";
import {
  type KubernetesResourceTabData,
  kubernetesResourceKindTabDataHasLoadedReactiveInjectionToken,
  kubernetesResourceKindTabDataInjectionToken,
  kubernetesResourceKindTabDataReactiveInjectionToken,
} from "../contracts.ts";

/** Which page of which cluster each tab shows. */
export const tabDataStoreInjectable = make("kubernetes-resource-tab-data-store", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["kubernetes-resource-tabs", "data"],
    observable.map<string, KubernetesResourceTabData>({}, { deep: false }),
    (data) =>
      isObject(data) && hasStringProperty(data, "clusterId") && hasStringProperty(data, "resource"),
  ),
);

export const kubernetesResourceKindTabDataReactiveInjectable = getInjectable({
  id: "kubernetes-resource-kind-tab-data-reactive",
  injectionToken: kubernetesResourceKindTabDataReactiveInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // One computed for each tab id. It reads the store anew, so it turns from undefined to the page
  // when loading ends, and back to undefined when the entry is deleted.
  instantiate: (di, tabId) => {
    const { reactive } = di.inject(tabDataStoreInjectable);

    return computed(() => reactive.current()?.get(tabId));
  },
});

export const kubernetesResourceKindTabDataInjectable = getInjectable({
  id: "kubernetes-resource-kind-tab-data",
  injectionToken: kubernetesResourceKindTabDataInjectionToken,
  lifecycle: { id: "transient" },
  // Transient, so each injection looks up the present entry; a kept instance would go on giving
  // the page of its first call. A tab without an entry makes the promise reject, so use the
  // reactive reader where a missing page is normal.
  instantiate: async (di, tabId: string) => {
    const data = await di.inject(tabDataStoreInjectable).promise();

    return expectDefined(data.get(tabId), `The tab "${tabId}" shows no page of a cluster.`);
  },
});

export const kubernetesResourceKindTabDataHasLoadedReactiveInjectable = provide(
  kubernetesResourceKindTabDataHasLoadedReactiveInjectionToken,
  (di) => di.inject(tabDataStoreInjectable).isInitialized,
);

export const clusterIdOfKubernetesResourceTabInjectable = getInjectable({
  id: "cluster-id-of-kubernetes-resource-tab",
  injectionToken: clusterIdOfTabInjectionToken,
  instantiate: (di) => {
    const { reactive } = di.inject(tabDataStoreInjectable);

    // Gives undefined for a tab that has no entry here, which includes tabs of other kinds, and
    // also before the store has loaded.
    return ({ id }) => reactive.current()?.get(id)?.clusterId;
  },
});

export const forgetTabDataOnCloseInjectable = getInjectable({
  id: "forget-kubernetes-resource-tab-data-on-close",
  injectionToken: onTabCloseInjectionToken,
  instantiate:
    (di) =>
    async ({ id }) => {
      // Waiting for the loaded store lets a tab that closes during loading lose its entry as well.
      // For an id without an entry the deletion does nothing.
      const data = await di.inject(tabDataStoreInjectable).promise();
      runInAction(() => data.delete(id));
    },
});
