/*
 * Passes what main knows of clusters on to windows in three ways: changed states are pushed as
 * messages, current states are given on request, and connection updates are observed for one
 * cluster at a time. Push and request share one notion of the initial state, so a window need not
 * be told of a cluster that has never left it.
 */
import { autorun, computed } from "mobx";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { withAutoDisposeInjectionToken } from "#core/graceful-close/contracts.ts";
import {
  getRequestChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  type ClusterState,
  clusterConnectionUpdatesChannel,
  clusterStateInjectionToken,
  clusterStateSyncChannel,
  clustersInjectionToken,
  initialClusterStatesChannel,
} from "#kube/clusters/contracts.ts";
import { clusterConnectionUpdatesInjectionToken } from "./contracts.ts";

/** Windows begin with such a state of every cluster. */
const isInitial = ({ status, knownResources }: ClusterState) =>
  status === "disconnected" && knownResources.length === 0;

export const tellClusterStatesInjectable = getInjectable({
  id: "tell-cluster-states",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => {
    const clusters = di.inject(clustersInjectionToken);
    const sendMessage = di.inject(sendMessageToChannelInjectionToken);
    // The last state seen for each cluster, whether it was sent or not. Entries stay after a
    // cluster has left the catalog, which keeps its state followed.
    const told = new Map<string, ClusterState>();

    const follow = di.inject(withAutoDisposeInjectionToken)(() =>
      autorun(() => {
        const current = clusters.get().map(([clusterId]) => clusterId);

        // Those that have left the catalog are disconnected later.
        for (const clusterId of new Set([...current, ...told.keys()])) {
          // Reading the state inside the autorun subscribes to it, so a change in one cluster runs
          // the whole loop again. The comparison below keeps the others quiet.
          const state = di.inject(clusterStateInjectionToken, clusterId).get();
          const last = told.get(clusterId);
          told.set(clusterId, state);

          // States are compared by identity. A first state is sent unless it is initial; later
          // ones are sent whenever the object is another, even when it is back to "disconnected"
          // without resources.
          if (last ? last !== state : !isInitial(state)) {
            sendMessage(clusterStateSyncChannel, { clusterId, state });
          }
        }
      }),
    );

    return { run: () => void follow() };
  },
});

export const initialClusterStatesListenerInjectable = getRequestChannelListenerInjectable({
  channel: initialClusterStatesChannel,
  getHandler: (di) => () =>
    di
      .inject(clustersInjectionToken)
      .get()
      .map(([clusterId]) => ({
        clusterId,
        state: di.inject(clusterStateInjectionToken, clusterId).get(),
      }))
      .filter(({ state }) => !isInitial(state)),
});

export const clusterConnectionUpdatesObserverInjectable = getComputedChannelObserverInjectable(
  clusterConnectionUpdatesChannel,
  (di, clusterId) => {
    const updates = di.inject(clusterConnectionUpdatesInjectionToken, clusterId);

    // The copy reads the whole array, so each push is noticed, and it gives observers a new array
    // instead of the one that is changed in place.
    return computed(() => updates.slice());
  },
);
