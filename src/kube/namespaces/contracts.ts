import type { IComputedValue } from "mobx";
import { getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

// Which namespaces a cluster has, which of them the user looks at in each tab, and so which ones are loaded.

/** Configured as accessible, else listed, else those that the user was found to have access to. */
export const allNamespacesInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<readonly string[]>
>({ id: "all-namespaces", cardinality: "one" })();

/** A tab that shows lists of a cluster. */
export type ClusterTab = { readonly clusterId: string; readonly tabId: string };

/** One instance for each of them. */
export const clusterTabLifecycle = getKeyedSingletonLifecycleForObject<ClusterTab>()(
  "clusterId",
  "tabId",
)();

export const areAllNamespacesSelectedInjectionToken = getInjectionToken2<
  (tab: ClusterTab) => Promise<IComputedValue<boolean>>
>({ id: "are-all-namespaces-selected", cardinality: "one" })();

/** By name also while all are selected. */
export const selectedNamespacesForFilteringInjectionToken = getInjectionToken2<
  (tab: ClusterTab) => Promise<IComputedValue<readonly string[]>>
>({ id: "selected-namespaces-for-filtering", cardinality: "one" })();

/** Selects all namespaces, as the only one in the list, and those that are yet to come. */
export const allNamespacesSelectedValue = "*";

export const selectNamespacesForTabInjectionToken = getInjectionToken2<
  (tab: ClusterTab) => Promise<(namespaces: readonly string[]) => void>
>({ id: "select-namespaces-for-tab", cardinality: "one" })();

/** Called with the id of a tab that has closed. Its namespaces are no longer loaded for it. */
export const forgetNamespacesOfClosedTabInjectionToken = getServiceInjectionToken<
  (tabId: string) => void
>("forget-namespaces-of-closed-tab");

/** The namespaces that stores load and watch: what the open tabs of the cluster show. */
export const namespacesToFetchInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<IComputedValue<readonly string[]>>
>({ id: "namespaces-to-fetch", cardinality: "one" })();

export const areAllNamespacesToFetchInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<IComputedValue<boolean>>
>({ id: "are-all-namespaces-to-fetch", cardinality: "one" })();

/** Whether one request for the whole cluster may take the place of one for each namespace. */
export const isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken = getInjectionToken2<
  (clusterId: string) => (namespaces: readonly string[]) => boolean
>({ id: "is-namespace-list-sufficient-to-load-from-all-namespaces", cardinality: "one" })();

/**
 * Those of all namespaces that are worth asking one by one. Who may list all of them often sees what is in a few
 * only, which `allowed` tells once that is known.
 */
export const selectReadableNamespaces = (
  all: readonly string[],
  allowed: readonly string[] | undefined,
): readonly string[] => {
  const names = new Set(allowed);
  const readable = all.filter((name) => names.has(name));

  return readable.length > 0 ? readable : all;
};
