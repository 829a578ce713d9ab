/*
 * Shows an error when a message says that a cluster is replaced, and forgets it when that cluster
 * connects again. The listener and the connection hook inject the same notices, and both are
 * tagged for the application window.
 */
import { getInjectable, make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  createPassingFailures,
  showErrorNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import {
  clusterIsReplaced,
  clusterIsReplacedChannel,
  onClusterConnectedInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";

/** Tell the user, who may be elsewhere, that a cluster is no longer the one that he has connected. */
export const noticesOfReplacedClustersInjectable = make("notices-of-replaced-clusters", (di) =>
  createPassingFailures(di.inject(showErrorNotificationInjectionToken)),
);

export const clusterIsReplacedListenerInjectable = getMessageChannelListenerInjectable({
  id: "tell-user-of-replaced-cluster",
  channel: clusterIsReplacedChannel,
  tags: [applicationWindowOnly],
  // The cluster id is passed twice: first as what the notice is about, then in the options of the
  // notification.
  getHandler: (di) => (clusterId) =>
    di
      .inject(noticesOfReplacedClustersInjectable)
      .show(clusterId, clusterIsReplaced, { clusterId, timeout: 0 }),
});

export const forgetReplacedClusterInjectable = getInjectable({
  id: "forget-replaced-cluster",
  injectionToken: onClusterConnectedInjectionToken,
  tags: [applicationWindowOnly],
  // The method is handed over without its object, so forget has to work without "this".
  instantiate: (di) => di.inject(noticesOfReplacedClustersInjectable).forget,
});
