import { computed } from "mobx";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  type ConnectionUpdate,
  clusterConnectionUpdatesChannel,
} from "#kube/clusters/contracts.ts";
import {
  connectClusterInApplicationWindowInjectionToken,
  connectClusterInjectionToken,
  whyClusterCouldNotConnectInjectionToken,
} from "../contracts.ts";

const noUpdates: readonly ConnectionUpdate[] = [];

export const whyClusterCouldNotConnectInjectable = getInjectable({
  id: "why-cluster-could-not-connect",
  injectionToken: whyClusterCouldNotConnectInjectionToken,
  instantiate: (di) => {
    const follow = di.inject(followComputedChannelInjectionToken)({
      channel: clusterConnectionUpdatesChannel,
      pendingValue: noUpdates,
    });

    return (clusterId) => {
      const updates = follow(clusterId);

      return computed(() => updates.get().findLast(({ level }) => level === "error")?.message);
    };
  },
});

/** The connection is main's, so any window can ask for it. */
export const connectClusterInApplicationWindowInjectable = getInjectable({
  id: "connect-cluster-in-application-window",
  injectionToken: connectClusterInApplicationWindowInjectionToken,
  instantiate: (di) => {
    const connectCluster = di.injectFactory(connectClusterInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);

    return (clusterId) => {
      connectCluster(clusterId).catch((error) =>
        logWarning(`Could not connect cluster "${clusterId}"`, error),
      );
    };
  },
});
