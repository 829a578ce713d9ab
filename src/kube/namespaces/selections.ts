/*
 * Keeps what each tab selected in a persisted list for each cluster, and derives from it what a
 * tab shows and what the cluster loads. The first request for a tab's selection waits for the
 * cluster, records a selection under the tab's id and enters the tab in a map shared by all
 * clusters. From then on the tab counts in `selectionsToFetchInjectable`, until it is forgotten.
 * `*` stays as it is in the list and is turned into names only when read, so that later namespaces
 * are included.
 */
import { comparer, computed, type IComputedValue, observable, runInAction } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { waitForClusterToBeReadyInjectionToken } from "#kube/clusters/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  allNamespacesInjectionToken,
  allNamespacesSelectedValue,
  areAllNamespacesSelectedInjectionToken,
  areAllNamespacesToFetchInjectionToken,
  type ClusterTab,
  clusterTabLifecycle,
  forgetNamespacesOfClosedTabInjectionToken,
  isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
  namespacesToFetchInjectionToken,
  selectedNamespacesForFilteringInjectionToken,
  selectNamespacesForTabInjectionToken,
} from "./contracts.ts";

type Selection = { readonly tabId: string; readonly namespaces: readonly string[] };

/** Nobody has so many tabs of a cluster open. What closed ones had selected is dropped in time. */
const mostSelections = 50;

/**
 * One `*` anywhere is enough: `["shop", "*"]` counts as all, which matters where the selections of
 * several tabs are joined.
 */
const isAll = (namespaces: readonly string[]) => namespaces.includes(allNamespacesSelectedValue);

/** The namespaces that are selected in the tabs of a cluster, the latest choice last. */
export const selectionsInjectable = getInjectable({
  id: "namespace-selections",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    const selections = await di
      .inject(getPersistedInjectionToken)(
        ["cluster", clusterId, "selected-namespaces"],
        observable.array<Selection>([], { deep: false }),
        isObject,
      )
      .promise();
    // The order of the list carries meaning: its last entry is the latest choice. Before the first
    // choice, everything is selected.
    const getLatest = () => selections.at(-1)?.namespaces ?? [allNamespacesSelectedValue];

    return {
      getLatest,
      ofTab: (tabId: string) =>
        selections.find((selection) => selection.tabId === tabId)?.namespaces ?? getLatest(),
      select: (tabId: string, namespaces: readonly string[]) =>
        runInAction(() => {
          // Taking the tab out and appending it keeps one entry for each tab and makes this choice
          // the latest. With 50 other entries the new list would have 51, so the first, which was
          // chosen longest ago, is dropped.
          const others = selections.filter((selection) => selection.tabId !== tabId);
          selections.replace([...others, { tabId, namespaces }].slice(-mostSelections));
        }),
    };
  },
});

/** The clusters of the open tabs that have shown something of one, by the ids of the tabs. */
export const clustersByTabIdInjectable = make("clusters-by-tab-id", () =>
  observable.map<string, string>(),
);

export const forgetNamespacesOfClosedTabInjectable = provide(
  forgetNamespacesOfClosedTabInjectionToken,
  (di) => {
    const clusters = di.inject(clustersByTabIdInjectable);

    // Ends only the tab's share in what is loaded. Its selection stays in the persisted list, and
    // may still be the latest choice for new tabs.
    return (tabId: string) => runInAction(() => void clusters.delete(tabId));
  },
);

/** A new tab begins with the latest choice, and keeps it while others choose anew. */
export const selectionOfTabInjectable = getInjectable({
  id: "namespace-selection-of-tab",
  lifecycle: clusterTabLifecycle,
  instantiate: async (
    di,
    { clusterId, tabId }: ClusterTab,
  ): Promise<IComputedValue<readonly string[]>> => {
    const selections = await di.inject(selectionsInjectable, clusterId);
    await di.inject(waitForClusterToBeReadyInjectionToken)(clusterId);

    // Writes down even a selection that was merely taken over, or the tab would follow the next
    // choice made elsewhere. This also moves the entry to the end: when `a` opens in `[a: shop, b:
    // bank]`, `shop` becomes the latest choice.
    selections.select(tabId, selections.ofTab(tabId));
    runInAction(() => di.inject(clustersByTabIdInjectable).set(tabId, clusterId));

    // Choosing the same names again gives a new array. Comparing the contents keeps observers from
    // running for it.
    return computed(() => selections.ofTab(tabId), { equals: comparer.structural });
  },
});

export const areAllNamespacesSelectedInjectable = getInjectable({
  id: "are-all-namespaces-selected",
  injectionToken: areAllNamespacesSelectedInjectionToken,
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, tab: ClusterTab) => {
    const selection = await di.inject(selectionOfTabInjectable, tab);

    return computed(() => isAll(selection.get()));
  },
});

export const selectedNamespacesForFilteringInjectable = getInjectable({
  id: "selected-namespaces-for-filtering",
  injectionToken: selectedNamespacesForFilteringInjectionToken,
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, tab: ClusterTab) => {
    const selection = await di.inject(selectionOfTabInjectable, tab);
    const allNamespaces = di.inject(allNamespacesInjectionToken, tab.clusterId);

    return computed(() => (isAll(selection.get()) ? allNamespaces.get() : selection.get()));
  },
});

export const selectNamespacesForTabInjectable = getInjectable({
  id: "select-namespaces-for-tab",
  injectionToken: selectNamespacesForTabInjectionToken,
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, tab: ClusterTab) => {
    // The value is not needed, but waiting for it enters the tab in the map, without which its
    // choice would not count in what is loaded.
    await di.inject(selectionOfTabInjectable, tab);
    const selections = await di.inject(selectionsInjectable, tab.clusterId);

    return (namespaces: readonly string[]) => selections.select(tab.tabId, namespaces);
  },
});

/** The selections of all open tabs, since these share what is loaded. */
export const selectionsToFetchInjectable = getInjectable({
  id: "namespace-selections-to-fetch",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    const selections = await di.inject(selectionsInjectable, clusterId);
    const clusters = di.inject(clustersByTabIdInjectable);

    return computed(() => {
      // The map holds tabs of all clusters, so it is narrowed to this one. While none is open, the
      // latest choice decides, so that stores have something to load before the first tab asks.
      const tabs = [...clusters].filter(([, id]) => id === clusterId);

      return tabs.length > 0
        ? tabs.flatMap(([tabId]) => selections.ofTab(tabId))
        : selections.getLatest();
    });
  },
});

export const namespacesToFetchInjectable = getInjectable({
  id: "namespaces-to-fetch",
  injectionToken: namespacesToFetchInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    const selected = await di.inject(selectionsToFetchInjectable, clusterId);
    const allNamespaces = di.inject(allNamespacesInjectionToken, clusterId);

    // Tabs with `["shop"]` and `["shop", "bank"]` arrive here as three names and leave as two.
    // Each run builds a new array, so contents are compared to spare stores a needless reload.
    return computed(
      () => (isAll(selected.get()) ? allNamespaces.get() : [...new Set(selected.get())]),
      { equals: comparer.structural },
    );
  },
});

export const areAllNamespacesToFetchInjectable = getInjectable({
  id: "are-all-namespaces-to-fetch",
  injectionToken: areAllNamespacesToFetchInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    const selected = await di.inject(selectionsToFetchInjectable, clusterId);
    const namespaces = await di.inject(namespacesToFetchInjectionToken, clusterId);
    const isSufficient = di.inject(
      isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
      clusterId,
    );

    // Both are needed: naming every namespace by hand does not count as all, and `*` does not help
    // where the known namespaces are too few to justify asking for the whole cluster.
    return computed(() => isAll(selected.get()) && isSufficient(namespaces.get()));
  },
});
