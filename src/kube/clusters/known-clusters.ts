/*
 * Derives the list of clusters from their records, and looks single ones up in it by id. Apart
 * from that it holds a set of ids of clusters to persist, which starts empty and grows as others
 * ask for it. Nothing here takes an id out of the set.
 */
import { action, computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { createObservableSet } from "#core/utilities/reactive/observable-set.ts";
import {
  clusterInjectionToken,
  clustersInjectionToken,
  ensurePersistenceInjectionToken,
  knownClustersForPersistenceInjectionToken,
} from "./contracts.ts";
import { clusterRecordsInjectionToken } from "./records/contracts.ts";

export const clustersInjectable = provide(clustersInjectionToken, (di) => {
  const records = di.inject(clusterRecordsInjectionToken);

  // Pairs of id and context, in the order of the records, made anew whenever the records change.
  return computed(() =>
    records
      .get()
      .map(
        ({ id, kubeconfigFilePath, contextName }) =>
          [id, { kubeConfigPath: kubeconfigFilePath, contextName }] as const,
      ),
  );
});

export const clusterInjectable = getInjectable({
  id: "cluster",
  injectionToken: clusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const clusters = di.inject(clustersInjectionToken);

    // Undefined for an id that isn't listed, also once a listed cluster is removed, so readers
    // must expect it to come and go.
    return computed(() => clusters.get().find(([id]) => id === clusterId)?.[1]);
  },
});

export const knownClustersForPersistenceInjectable = provide(
  knownClustersForPersistenceInjectionToken,
  () => createObservableSet<string>(),
);

/**
 * Asking repeatedly does no harm, as a set holds an id once. The addition has an action of its
 * own, because the microtask runs after any action of the caller has ended.
 */
export const ensurePersistenceInjectable = provide(ensurePersistenceInjectionToken, (di) => {
  const knownClusters = di.inject(knownClustersForPersistenceInjectionToken);

  // A little later: who asks may just be being made, and what is kept of the cluster reads it.
  return (clusterId: string) => queueMicrotask(action(() => void knownClusters.add(clusterId)));
});
