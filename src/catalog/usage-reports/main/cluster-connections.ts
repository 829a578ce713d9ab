/*
 * Tells telemetry when clusters start connecting, connect and disconnect, and which type they are
 * of. Tracking starts as the application loads and follows the list of cluster records: each
 * cluster gets a watch in a shared map, which reacts to its status and remembers the last one. As
 * the application closes, the map tells which clusters were still connected, then the watches are
 * dropped, and last the remaining telemetry is sent.
 */
import { reaction } from "mobx";
import {
  onClosingOfApplicationInjectionToken,
  onLoadOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getStartableStoppable } from "#core/startables/contracts.ts";
import {
  sendRemainingTelemetryInjectionToken,
  tellTelemetryInjectionToken,
} from "#core/telemetry/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { clusterMetadataInjectionToken } from "#kube/clusters/contracts.ts";
import {
  type ClusterContextSpec,
  clusterEntityKind,
  isKubernetesClusterContext,
} from "#kube/clusters/entities/contracts.ts";
import {
  type ClusterRecord,
  clusterRecordInjectionToken,
  clusterRecordStatusInjectionToken,
  clusterRecordsInjectionToken,
} from "#kube/clusters/records/contracts.ts";
import { type Entity, entitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";

/**
 * The order matters: for a spec with several of these fields, the first one here decides.
 */
const typesBySpecField = {
  awsProfileName: "EKS",
  azureSubscriptionId: "AKS",
  gkeProjectId: "GKE",
  torvikAuthUrl: "Torvik",
};

/**
 * Labels win over the spec. After them the mere presence of a field counts, whatever its value: a
 * spec with awsProfileName "shop" finds the entry for "EKS". With no such field, or no spec at
 * all, the type is "Unknown".
 */
const getTypeOf = ({ metadata: { labels }, spec }: Entity<ClusterContextSpec>): string => {
  if (labels.isLocal === true) {
    return "Local Kubeconfig";
  }

  if (labels.isSpacesCluster === true) {
    return "Cohesa";
  }

  const [, type = "Unknown"] =
    Object.entries(typesBySpecField).find(([field]) => field in (spec ?? {})) ?? [];

  return type;
};

/** Tells where a cluster comes from, as the makers count it. Nothing for one that the catalog never had. */
export const getClusterTypeInjectable = make("get-cluster-type", (di) => {
  const clusters = di.inject(entitiesWithKindInjectionToken, clusterEntityKind);
  // Filled as types are asked for, and refreshed at each call while the catalog has the cluster. A
  // type can thus be told after the cluster is gone only if it was asked for before.
  const knownTypes = new Map<string, string>();

  return (clusterId: string): string | undefined => {
    const cluster = clusters.get().find(({ metadata }) => metadata.id === clusterId);

    if (cluster && isKubernetesClusterContext(cluster)) {
      knownTypes.set(clusterId, getTypeOf(cluster));
    }

    return knownTypes.get(clusterId);
  };
});

export const sendClusterConnectionTelemetryEventInjectable = make(
  "send-cluster-connection-telemetry-event",
  (di) => {
    const tellTelemetry = di.inject(tellTelemetryInjectionToken);
    const getClusterType = di.inject(getClusterTypeInjectable);

    return (clusterId: string, action: string) =>
      tellTelemetry({
        name: "cluster",
        action,
        userInteraction: false,
        params: {
          clusterId: di.inject(clusterMetadataInjectionToken, clusterId).get("id") ?? null,
          clusterType: getClusterType(clusterId),
        },
      });
  },
);

type ConnectionWatch = {
  /** The last one while the catalog had the cluster. As the application closes, the catalog empties first. */
  status: string;
  readonly stop: Disposer;
};

/**
 * One map for the whole container, keyed by cluster id. Starting adds to it, stopping removes from
 * it, and the events on closing are read from it.
 */
export const clusterConnectionWatchesInjectable = make(
  "cluster-connection-watches",
  () => new Map<string, ConnectionWatch>(),
);

export const sendDisconnectEventForConnectedClustersInjectable = make(
  "send-disconnect-event-for-connected-clusters",
  (di) => () => {
    for (const [id, { status }] of di.inject(clusterConnectionWatchesInjectable)) {
      // Goes by the remembered status. A cluster last seen as "auth-error" gets no event here,
      // even if it was connected before that.
      if (status === "connected") {
        di.inject(sendClusterConnectionTelemetryEventInjectable)(id, "disconnected");
      }
    }
  },
);

/**
 * Other statuses are still remembered in the watch, but no event is sent for them.
 */
const toldChanges = new Set(["connecting", "connected", "disconnected"]);

export const startTrackingAddedClustersInjectable = make("start-tracking-added-clusters", (di) => {
  const watches = di.inject(clusterConnectionWatchesInjectable);
  const tell = di.inject(sendClusterConnectionTelemetryEventInjectable);
  const getClusterType = di.inject(getClusterTypeInjectable);

  return (clusters: readonly ClusterRecord[]) => {
    // Clusters with a watch are skipped, so the whole list can be passed at each change without a
    // second reaction for the same cluster.
    for (const { id } of clusters.filter((cluster) => !watches.has(cluster.id))) {
      // It is known from then on, also when the catalog no longer has the cluster.
      getClusterType(id);
      const cluster = di.inject(clusterRecordInjectionToken, id);
      const status = di.inject(clusterRecordStatusInjectionToken, id);

      // A reaction does not run its effect for the first value, so the status that a cluster comes
      // with is noted and not told. This also lets the effect write to the watch, which is not yet
      // assigned while the reaction is being created.
      const watch: ConnectionWatch = {
        status: status.get(),
        stop: reaction(
          () => cluster.get() && status.get(),
          (changed) => {
            // The catalog no longer has the cluster. Returning here keeps the last status, which
            // the events on closing need.
            if (changed === undefined) {
              return;
            }

            watch.status = changed;

            if (toldChanges.has(changed)) {
              tell(id, changed);
            }
          },
        ),
      };
      watches.set(id, watch);
    }
  };
});

export const stopTrackingRemovedClustersInjectable = make(
  "stop-tracking-removed-clusters",
  (di) => (clusters: readonly Pick<ClusterRecord, "id">[]) => {
    const watches = di.inject(clusterConnectionWatchesInjectable);
    const ids = new Set(clusters.map(({ id }) => id));

    // Removal as such tells no event. Deleting from a map while iterating over it is well defined
    // in JavaScript.
    for (const [id, { stop }] of watches) {
      if (!ids.has(id)) {
        stop();
        watches.delete(id);
      }
    }
  },
);

/**
 * With an empty list no id is left to keep, so all watches are stopped and removed.
 */
export const cleanUpConnectionListenersInjectable = make(
  "clean-up-connection-listeners",
  (di) => () => di.inject(stopTrackingRemovedClustersInjectable)([]),
);

export const trackClusterConnectionChangesInjectable = make(
  "track-cluster-connection-changes",
  (di) =>
    getStartableStoppable("track-clusters", () => {
      const follow = () => {
        const clusters = di.inject(clusterRecordsInjectionToken).get();
        di.inject(startTrackingAddedClustersInjectable)(clusters);
        di.inject(stopTrackingRemovedClustersInjectable)(clusters);
      };

      // The first round runs directly, since the reaction below answers only to later changes of
      // the list.
      follow();
      // Not at once, so that those are still known that go as the application closes.
      const stop = reaction(() => di.inject(clusterRecordsInjectionToken).get(), follow, {
        delay: 1,
      });

      // The events have to come first, as they are read from the watches that the next step
      // removes.
      return () => {
        di.inject(sendDisconnectEventForConnectedClustersInjectable)();
        di.inject(cleanUpConnectionListenersInjectable)();
        stop();
      };
    }),
);

export const startTrackingClusterConnections = getInjectable({
  id: "start-tracking-cluster-connections",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => ({ run: () => di.inject(trackClusterConnectionChangesInjectable).start() }),
});

export const stopTrackingClusterConnections = getInjectable({
  id: "stop-tracking-cluster-connections",
  injectionToken: onClosingOfApplicationInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const { started, stop } = di.inject(trackClusterConnectionChangesInjectable);

      // The application may be closed before it has loaded.
      if (started) {
        stop();
      }
    },
  }),
});

/** Otherwise the application would be gone before its last events are. */
export const sendRemainingTelemetryOnClosing = getInjectable({
  id: "send-remaining-telemetry-on-closing",
  injectionToken: onClosingOfApplicationInjectionToken,
  // Runs after the tracking has stopped, because stopping is what tells the last "disconnected"
  // events.
  instantiate: (di) => ({
    run: () => di.inject(sendRemainingTelemetryInjectionToken)(),
    runAfter: stopTrackingClusterConnections,
  }),
});
