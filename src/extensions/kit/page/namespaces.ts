/*
 * Gives the namespaces of a cluster, and those selected, as promises. The reactive injectable
 * waits for the cluster and hands out a computed value, and the one that answers once goes through
 * it and reads that value. The selected ones are likewise read once, from the value used for
 * filtering.
 */
import type { IComputedValue } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  lifecycleEnum,
} from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { waitForClusterToBeReadyInjectionToken } from "#kube/clusters/contracts.ts";
import {
  allNamespacesInjectionToken,
  type ClusterTab,
  selectedNamespacesForFilteringInjectionToken,
} from "#kube/namespaces/contracts.ts";

// Namespaces as extensions ask for them: once, or to follow them, from when the cluster has told them

export type NamespaceSelectionRef = ClusterTab;

export const selectedNamespacesInjectionToken = getInjectionToken2<
  (selection: NamespaceSelectionRef) => Promise<readonly string[]>
>({ id: "selected-namespaces", cardinality: "one" })();

export const clusterNamespacesInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<readonly string[]>
>({ id: "cluster-namespaces", cardinality: "one" })();

export const clusterNamespacesReactiveInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<IComputedValue<readonly string[]>>
>({ id: "cluster-namespaces-reactive", cardinality: "one" })();

/**
 * Transient, so that each injection reads the selection anew. A kept instance would go on giving
 * the promise of the first answer.
 */
export const selectedNamespacesInjectable = getInjectable({
  id: "selected-namespaces",
  injectionToken: selectedNamespacesInjectionToken,
  lifecycle: lifecycleEnum.transient,
  instantiate: async (di, selection: NamespaceSelectionRef) =>
    (await di.inject(selectedNamespacesForFilteringInjectionToken, selection)).get(),
});

/**
 * Keyed by the cluster id, so those who follow the same cluster share one instance.
 */
export const clusterNamespacesReactiveInjectable = getInjectable({
  id: "cluster-namespaces-reactive",
  injectionToken: clusterNamespacesReactiveInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    // The wait has to come first, so that nobody gets the computed value before the cluster is
    // ready.
    await di.inject(waitForClusterToBeReadyInjectionToken)(clusterId);

    return di.inject(allNamespacesInjectionToken, clusterId);
  },
});

export const clusterNamespacesInjectable = getInjectable({
  id: "cluster-namespaces",
  injectionToken: clusterNamespacesInjectionToken,
  lifecycle: lifecycleEnum.transient,
  // Reads the value as it is at that moment. Whoever needs later changes has to inject the
  // reactive token.
  instantiate: async (di, clusterId: string) =>
    (await di.inject(clusterNamespacesReactiveInjectionToken, clusterId)).get(),
});
