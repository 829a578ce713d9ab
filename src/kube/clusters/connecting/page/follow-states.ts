/*
 * Keeps a window's copy of the cluster states in step with main. At the start it asks main once
 * for all states, and a listener applies each later one. Both ways end in the same updater, which
 * is injected by cluster id. Apart from that, the list of clusters is kept observed.
 */
import { autorun } from "mobx";
import { beforeFrameStartsSecondInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { withAutoDisposeInjectionToken } from "#core/graceful-close/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  clusterStateSyncChannel,
  clustersInjectionToken,
  initialClusterStatesChannel,
  updateClusterStateInjectionToken,
} from "#kube/clusters/contracts.ts";

export const clusterStateListenerInjectable = getMessageChannelListenerInjectable({
  id: "cluster-state-sync",
  channel: clusterStateSyncChannel,
  // The updater is looked up for each message, since its key is the id that the message carries.
  getHandler:
    (di) =>
    ({ clusterId, state }) =>
      di.inject(updateClusterStateInjectionToken, clusterId)(state),
});

/** The catalog's clusters come only to who follows them, and many want to know them at once. */
export const followClustersInjectable = getInjectable({
  id: "follow-clusters",
  injectionToken: beforeFrameStartsSecondInjectionToken,
  instantiate: (di) => {
    const clusters = di.inject(clustersInjectionToken);
    // The autorun does nothing with the value. Reading it is the point: mobx keeps a computed
    // value cached while something observes it, instead of working it out for each reader.
    const follow = di.inject(withAutoDisposeInjectionToken)(() => autorun(() => clusters.get()));

    return { run: () => void follow() };
  },
});

export const setupClusterStateSyncInjectable = getInjectable({
  id: "setup-cluster-state-sync",
  injectionToken: beforeFrameStartsSecondInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      // If this request fails, `run` rejects and no state is applied.
      const states = await di.inject(requestFromChannelInjectionToken)(initialClusterStatesChannel);

      for (const { clusterId, state } of states) {
        di.inject(updateClusterStateInjectionToken, clusterId)(state);
      }
    },
  }),
});
