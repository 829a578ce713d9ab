import { reaction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  clusterConnectionStatusInjectionToken,
  requestClusterActivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import { activeTabClusterIdReactiveInjectionToken } from "#workspace/main-view/contracts.ts";

/** Between attempts to reach a cluster, in milliseconds. */
const pause = 5_000;

/** A tab of the last run shows its cluster again. One that the user has disconnected since is left alone. */
export const connectClustersOfRestoredTabs = getInstantInjectableBunch({
  id: "connect-clusters-of-restored-tabs",
  run: {
    consumptions: [
      activeTabClusterIdReactiveInjectionToken,
      clusterConnectionStatusInjectionToken,
      connectClusterInjectionToken,
      delayInjectionToken,
      logErrorInjectionToken,
      requestClusterActivationInjectionToken,
    ],
    instantiate: (di) => () => () => {
      const activeClusterId = di.inject(activeTabClusterIdReactiveInjectionToken)();
      const activate = di.inject(requestClusterActivationInjectionToken)();
      const delay = di.inject(delayInjectionToken)();
      const stopping = new AbortController();
      const seen = new Set<string>();

      const connect = async (clusterId: string) => {
        const status = di.inject(clusterConnectionStatusInjectionToken)(clusterId);

        try {
          await di.inject(connectClusterInjectionToken)(clusterId);
        } catch (error) {
          di.inject(logErrorInjectionToken)()(
            `[CLUSTER-TABS]: The cluster "${clusterId}" of an open tab could not be connected`,
            error,
          );
        }

        // After a login, the way to it may take its time, or the user to open it.
        while (status.get() === "offline" && !stopping.signal.aborted) {
          await delay(pause, stopping.signal);

          if (status.get() === "offline") {
            await activate({ clusterId }).catch(() => {});
          }
        }
      };

      const stopFollowing = reaction(
        () => activeClusterId.get(),
        (clusterId) => {
          if (clusterId === undefined || seen.has(clusterId)) {
            return;
          }

          seen.add(clusterId);

          if (
            di.inject(clusterConnectionStatusInjectionToken)(clusterId).get() === "disconnected"
          ) {
            void connect(clusterId);
          }
        },
        { fireImmediately: true },
      );

      return () => {
        stopFollowing();
        stopping.abort();
      };
    },
  },
});
