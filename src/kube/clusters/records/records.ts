/*
 * Derives the records of the clusters from the entities of the catalog, and from these the answers
 * to questions about a single cluster. Everything is a chain of computeds: entities, list, one
 * record, its status, and finally whether it is connected or can be. There is no state of its own
 * here, so a change in the catalog reaches all of them.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import {
  clusterEntityKind,
  isKubernetesClusterContext,
} from "#kube/clusters/entities/contracts.ts";
import { entitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import {
  type ClusterRecord,
  type ClusterRecordStatus,
  clusterRecordInjectionToken,
  clusterRecordStatusInjectionToken,
  clusterRecordsInjectionToken,
  isClusterConnectableInjectionToken,
  isClusterConnectedInjectionToken,
} from "./contracts.ts";

export const clustersInjectable = provide(clusterRecordsInjectionToken, (di) => {
  const entities = di.inject(entitiesWithKindInjectionToken, clusterEntityKind);

  // The kind alone doesn't settle the type, so the guard also narrows the entities before `spec`
  // is read. The phase is merely cast: values outside `ClusterRecordStatus` pass through
  // unchecked.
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
          connectionStatusPhase: status?.phase as ClusterRecordStatus | undefined,
        }),
      ),
  );
});

export const clusterInjectable = getInjectable({
  id: "cluster",
  injectionToken: clusterRecordInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const clusters = di.inject(clusterRecordsInjectionToken);

    // Gives `undefined` for an id that the catalog doesn't have, and the record as soon as it
    // appears.
    return computed(() => clusters.get().find(({ id }) => id === clusterId));
  },
});

export const clusterConnectionStatusInjectable = getInjectable({
  id: "cluster-connection-status",
  injectionToken: clusterRecordStatusInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const cluster = di.inject(clusterRecordInjectionToken, clusterId);

    // A cluster that is missing, or has no phase yet, counts as disconnected, so callers needn't
    // handle `undefined`.
    return computed(() => cluster.get()?.connectionStatusPhase ?? "disconnected");
  },
});

/**
 * Typed by `string` because the phase is an unchecked cast and may be a value that the type
 * doesn't name. `"connecting"` and `"connected"` are left out on purpose of the rule: neither
 * needs another attempt.
 */
const connectable = new Set<string>([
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
    const status = di.inject(clusterRecordStatusInjectionToken, clusterId);

    // An unlisted phase gives `false`. An id without a record gives `true`, since its status falls
    // back to `"disconnected"`.
    return computed(() => connectable.has(status.get()));
  },
});

export const isClusterConnectedInjectable = getInjectable({
  id: "is-cluster-connected",
  injectionToken: isClusterConnectedInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const status = di.inject(clusterRecordStatusInjectionToken, clusterId);

    return computed(() => status.get() === "connected");
  },
});
