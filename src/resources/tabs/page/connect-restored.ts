import { reaction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import { activeTabClusterIdReactiveInjectionToken } from "#workspace/main-view/contracts.ts";

/** A tab of the last run shows its cluster again. One that the user has disconnected since is left alone. */
export const connectClustersOfRestoredTabs = getInstantInjectableBunch({
  id: "connect-clusters-of-restored-tabs",
  run: {
    consumptions: [
      activeTabClusterIdReactiveInjectionToken,
      clusterConnectionStatusInjectionToken,
      connectClusterInjectionToken,
      logErrorInjectionToken,
    ],
    instantiate: (di) => () => () => {
      const activeClusterId = di.inject(activeTabClusterIdReactiveInjectionToken)();
      const seen = new Set<string>();

      const connect = async (clusterId: string) => {
        try {
          await di.inject(connectClusterInjectionToken)(clusterId);
        } catch (error) {
          di.inject(logErrorInjectionToken)()(
            `[CLUSTER-TABS]: The cluster "${clusterId}" of an open tab could not be connected`,
            error,
          );
        }
      };

      return reaction(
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
    },
  },
});
