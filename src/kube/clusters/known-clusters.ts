import { action, computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { createObservableSet } from "#core/utilities/reactive/observable-set.ts";
import { entitiesWithKindInjectionToken, entityApiVersion } from "#kube/entities/contracts.ts";
import {
  clusterInjectionToken,
  clustersInjectionToken,
  ensurePersistenceInjectionToken,
  knownClustersForPersistenceInjectionToken,
} from "./contracts.ts";
import { isKubernetesClusterContext, kubernetesClusterContextKind } from "./entities/contracts.ts";

export const clustersInjectable = getInjectable({
  id: "clusters",
  injectionToken: clustersInjectionToken,
  instantiate: (di) => {
    const entities = di.inject(entitiesWithKindInjectionToken, {
      apiVersion: entityApiVersion,
      kind: kubernetesClusterContextKind,
    });

    return computed(() =>
      entities
        .get()
        .filter(isKubernetesClusterContext)
        .map(
          ({ metadata, spec }) =>
            [
              metadata.id,
              { kubeConfigPath: spec.filePath, contextName: spec.contextName },
            ] as const,
        ),
    );
  },
});

export const clusterInjectable = getInjectable({
  id: "cluster",
  injectionToken: clusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const clusters = di.inject(clustersInjectionToken);

    return computed(() => clusters.get().find(([id]) => id === clusterId)?.[1]);
  },
});

export const knownClustersForPersistenceInjectable = getInjectable({
  id: "known-clusters",
  injectionToken: knownClustersForPersistenceInjectionToken,
  instantiate: () => createObservableSet<string>(),
});

export const ensurePersistenceInjectable = getInjectable({
  id: "ensure-persistence",
  injectionToken: ensurePersistenceInjectionToken,
  instantiate: (di) => {
    const knownClusters = di.inject(knownClustersForPersistenceInjectionToken);

    // A little later: who asks may just be being made, and what is kept of the cluster reads it.
    return (clusterId: string) => queueMicrotask(action(() => void knownClusters.add(clusterId)));
  },
});
