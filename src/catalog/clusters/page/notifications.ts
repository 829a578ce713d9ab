/*
 * Gives notifications the display name of their cluster and whether the active tab belongs to
 * another one. Without a cluster in the active tab, inFront is undefined and isElsewhere is false.
 */
import { provide } from "#core/container/injectable.ts";
import { clusterOfNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { activeTabClusterIdReactiveInjectionToken } from "#workspace/main-view/contracts.ts";

export const clusterOfNotificationInjectable = provide(
  clusterOfNotificationInjectionToken,
  (di) => (clusterId) => {
    const inFront = di.inject(activeTabClusterIdReactiveInjectionToken).get();

    return {
      name: di.inject(clusterDisplayNameInjectionToken, clusterId).get(),
      isElsewhere: inFront !== undefined && inFront !== clusterId,
    };
  },
);
