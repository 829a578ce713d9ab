/*
 * Connects the clusters of the tabs selected in the main view, once per cluster, and keeps trying
 * while one is offline. A reaction derives the cluster ids from the tab groups, publishes them as
 * the clusters in view and starts `connect` for those not met before. Stopping ends both the
 * reaction and the waiting loops.
 */
import { comparer, reaction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { replaceObservableSet } from "#core/utilities/reactive/observable-set.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import {
  clustersInViewInjectionToken,
  connectClusterInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import {
  clusterConnectionStatusInjectionToken,
  requestClusterActivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import { getClusterIdOfDockTab } from "#workspace/dock-tabs-in-main-view/contracts.ts";
import {
  mainViewTabGroupsInjectionToken,
  tabsInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { kubernetesResourceKindTabDataReactiveInjectionToken } from "../contracts.ts";

/** Between attempts to reach a cluster, in milliseconds. */
const pause = 5_000;

/** The pages in view are those of the last run at first. A cluster that the user has disconnected since is left alone. */
export const connectClustersOfRestoredTabs = getInstantInjectableBunch({
  id: "connect-clusters-of-restored-tabs",
  run: {
    consumptions: [
      clusterConnectionStatusInjectionToken,
      clustersInViewInjectionToken,
      connectClusterInjectionToken,
      delayInjectionToken,
      kubernetesResourceKindTabDataReactiveInjectionToken,
      logErrorInjectionToken,
      mainViewTabGroupsInjectionToken,
      requestClusterActivationInjectionToken,
      tabsInjectionToken,
    ],
    instantiate: (di) => () => async () => {
      const groups = di.inject(mainViewTabGroupsInjectionToken)();
      const activate = di.inject(requestClusterActivationInjectionToken)();
      const tabs = await di.inject(tabsInjectionToken)();
      const getPage = di.inject(kubernetesResourceKindTabDataReactiveInjectionToken);
      const delay = di.inject(delayInjectionToken)();
      const inView = di.inject(clustersInViewInjectionToken)();
      // One signal for the loops of all clusters, so a single abort ends them together.
      const stopping = new AbortController();
      // Grows only. A cluster that the user disconnects later is not connected again when its tab
      // is selected once more.
      const seen = new Set<string>();

      const getClusterId = (tabId: string) => {
        const tab = tabs.get().find(({ id }) => id === tabId);

        // The page data decides; a tab without it may still belong to a cluster as a dock tab.
        return getPage(tabId).get()?.clusterId ?? (tab && getClusterIdOfDockTab(tab));
      };

      const connect = async (clusterId: string) => {
        const status = di.inject(clusterConnectionStatusInjectionToken)(clusterId);

        try {
          // Main may have begun already, or found that there is no way to it.
          if (status.get() !== "offline") {
            await di.inject(connectClusterInjectionToken)(clusterId);
          }
        } catch (error) {
          // A failure is only logged, so the loop below still runs if the status is offline by
          // then.
          di.inject(logErrorInjectionToken)()(
            `[CLUSTER-TABS]: The cluster "${clusterId}" of an open tab could not be connected`,
            error,
          );
        }

        // After a login, the way to it may take its time, or the user to open it.
        while (status.get() === "offline" && !stopping.signal.aborted) {
          // Waits first, then checks again, since the status may have changed in those 5 seconds.
          await delay(pause, stopping.signal);

          if (status.get() === "offline") {
            // A rejected attempt must not end the loop; the status alone decides whether another
            // follows.
            await activate({ clusterId }).catch(() => {});
          }
        }
      };

      // Compared by structure, because each run builds a new array: the same ids in the same order
      // have no effect.
      const stopFollowing = reaction(
        () =>
          groups
            .get()
            .map(({ selectedTabId }) => selectedTabId && getClusterId(selectedTabId))
            .filter(isDefined),
        (clusterIds) => {
          void inView.promise().then((set) => replaceObservableSet(set, clusterIds));

          // With ids `a, b, a` and `a` already seen, only `b` is left.
          for (const clusterId of new Set(clusterIds).difference(seen)) {
            const status = di.inject(clusterConnectionStatusInjectionToken)(clusterId).get();
            // Marked before the status is checked, so a cluster that was connected when first met
            // is not picked up here later.
            seen.add(clusterId);

            if (clusterId && ["disconnected", "connecting", "offline"].includes(status)) {
              void connect(clusterId);
            }
          }
        },
        { equals: comparer.structural, fireImmediately: true },
      );

      // The reaction goes first, so that no new attempt starts while the loops are being ended.
      return () => {
        stopFollowing();
        stopping.abort();
      };
    },
  },
});
