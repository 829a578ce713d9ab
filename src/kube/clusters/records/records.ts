import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import {
  clusterEntityKind,
  isKubernetesClusterContext,
} from "#kube/clusters/entities/contracts.ts";
import { entitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import {
  type ClusterRecord,
  clusterConnectionStatusInjectionToken,
  clusterInjectionToken,
  clustersInjectionToken,
  isClusterConnectableInjectionToken,
  isClusterConnectedInjectionToken,
} from "./contracts.ts";

export const clustersInjectable = provide(clustersInjectionToken, (di) => {
  const entities = di.inject(entitiesWithKindInjectionToken, clusterEntityKind);

  return computed(() =>
    entities
      .get()
      .filter(isKubernetesClusterContext)
      .map(
        ({ metadata: { id, name }, spec, status }): ClusterRecord => ({
          id,
          name,
          contextName: spec.contextName,
          kubeconfigFilePath: spec.filePath,
          origin: spec.origin,
          connectionStatusPhase: status?.phase,
        }),
      ),
  );
});

export const clusterInjectable = getInjectable({
  id: "cluster",
  injectionToken: clusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const clusters = di.inject(clustersInjectionToken);

    return computed(() => clusters.get().find(({ id }) => id === clusterId));
  },
});

export const clusterConnectionStatusInjectable = getInjectable({
  id: "cluster-connection-status",
  injectionToken: clusterConnectionStatusInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const cluster = di.inject(clusterInjectionToken, clusterId);

    return computed(() => cluster.get()?.connectionStatusPhase ?? "disconnected");
  },
});

const connectable = new Set([
  "access-denied",
  "auth-error",
  "connection-error",
  "disconnected",
  "error",
  "offline",
]);

export const isClusterConnectableInjectable = getInjectable({
  id: "is-cluster-connectable",
  injectionToken: isClusterConnectableInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);

    return computed(() => connectable.has(status.get()));
  },
});

export const isClusterConnectedInjectable = getInjectable({
  id: "is-cluster-connected",
  injectionToken: isClusterConnectedInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);

    return computed(() => status.get() === "connected");
  },
});
