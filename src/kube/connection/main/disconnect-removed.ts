/*
 * Watches the ids of the clusters in the catalog and, ten seconds after one has left, asks for its
 * deactivation. The reaction only sets timers, and the decision falls when a timer fires, by the
 * state of that moment.
 */
import { difference } from "es-toolkit";
import { reaction } from "mobx";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { withAutoDisposeInjectionToken } from "#core/graceful-close/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import {
  clusterConnectionStatusInjectionToken,
  clusterInjectionToken,
  clustersInjectionToken,
  requestClusterDeactivationInjectionToken,
} from "#kube/clusters/contracts.ts";

/** A program that writes a kubeconfig anew may remove the old one first. */
const patience = 10_000;

/** Ends the connections of clusters that have left the catalog. */
export const disconnectRemovedClustersInjectable = getInjectable({
  id: "disconnect-removed-clusters",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => {
    const clusters = di.inject(clustersInjectionToken);
    const setTimeout = di.inject(setControlledTimeoutInjectionToken);

    // A cluster that is back in the catalog by now keeps its connection, and one that is already
    // disconnected needs no request.
    const disconnectIfGone = (clusterId: string) => {
      const isGone = !di.inject(clusterInjectionToken, clusterId).get();
      const status = di.inject(clusterConnectionStatusInjectionToken, clusterId).get();

      if (isGone && status !== "disconnected") {
        void di.inject(requestClusterDeactivationInjectionToken)(clusterId);
      }
    };

    const follow = di.inject(withAutoDisposeInjectionToken)(() =>
      reaction(
        () => clusters.get().map(([clusterId]) => clusterId),
        (now, before) => {
          // From ["a", "b"] to ["b", "c"] this gives only "a", so clusters that are added set no
          // timer.
          for (const clusterId of difference(before, now)) {
            setTimeout(() => disconnectIfGone(clusterId), patience);
          }
        },
      ),
    );

    // A reaction does not fire for its first value, so the clusters found at this moment only
    // serve as the ones to compare with.
    return { run: () => void follow() };
  },
});
