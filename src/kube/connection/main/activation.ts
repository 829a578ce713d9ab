/*
 * Serves the requests to activate, deactivate and refresh a cluster, and to tell its version.
 * Activation and deactivation end in the cluster's one connection object, found by its id, whose
 * ensure and stop do the work. The outcome is read from the shared connection status rather than
 * from what ensure returns. Work on a connected cluster, such as refreshing it or preparing to
 * disconnect, is done only while that status is "access-granted".
 */
import { gracefulApplicationCloseSignalInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { beforeClusterDisconnectsInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  activateClusterChannel,
  type ClusterActivation,
  clusterConnectionStatusInjectionToken,
  clusterVersionInjectionToken,
  deactivateClusterChannel,
  kubectlVersionChannel,
  refreshClusterAccessibilityAndMetadataChannel,
  requestClusterActivationInjectionToken,
  requestClusterDeactivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import { clusterConnectionInjectionToken } from "./contracts.ts";
import { refreshAccessibilityInjectable } from "./refresh-accessibility.ts";
import { refreshMetadataInjectable } from "./refresh-metadata.ts";

export const activateClusterInjectable = make("activate-cluster", (di) => {
  // No window and no request ends an attempt: others may wait for it, too.
  const signal = di.inject(gracefulApplicationCloseSignalInjectionToken);

  return async ({ clusterId, force }: ClusterActivation): Promise<void> => {
    const connection = di.inject(clusterConnectionInjectionToken, clusterId);

    if (force) {
      // Without stopping first, ensure would return at once for a connected cluster and keep the
      // proxy that runs already.
      await connection.stop();
    }

    await connection.ensure(signal);
  };
});

export const activateClusterListenerInjectable = getRequestChannelListenerInjectable({
  channel: activateClusterChannel,
  getHandler: (di) => di.inject(activateClusterInjectable),
});

export const requestClusterActivationInjectable = getInjectable({
  id: "request-cluster-activation",
  injectionToken: requestClusterActivationInjectionToken,
  instantiate: (di) => {
    const activate = di.inject(activateClusterInjectable);

    return async (activation) => {
      const { clusterId } = activation;
      await activate(activation);
      // Read only after the attempt, as ensure also resolves when the cluster is offline or denies
      // access. Without this check, callers would take such an attempt for a success.
      const status = di.inject(clusterConnectionStatusInjectionToken, clusterId).get();

      if (status !== "access-granted") {
        // Any status but "access-denied" counts as a connection error: "offline" does, and so does
        // "disconnected", when a stop has cut the attempt short.
        const phase = status === "access-denied" ? "auth-error" : "connection-error";
        throw new Error(`Could not connect to cluster "${clusterId}": ${phase}`);
      }
    };
  },
});

export const requestClusterDeactivationInjectable = provide(
  requestClusterDeactivationInjectionToken,
  (di) => async (clusterId) => {
    // Nobody waits for one that can't be reached.
    if (di.inject(clusterConnectionStatusInjectionToken, clusterId).get() === "access-granted") {
      const preparations = di.injectMany(beforeClusterDisconnectsInjectionToken);
      // All preparations run at once, while the connection is still open, and stop waits until the
      // last has settled. One that rejects doesn't keep the cluster from disconnecting.
      await Promise.allSettled(preparations.map((prepare) => prepare(clusterId)));
    }

    await di.inject(clusterConnectionInjectionToken, clusterId).stop();
  },
);

export const deactivateClusterListenerInjectable = getRequestChannelListenerInjectable({
  channel: deactivateClusterChannel,
  getHandler: (di) => di.inject(requestClusterDeactivationInjectionToken),
});

/** The user has changed what decides on it, such as the accessible namespaces. */
export const refreshClusterListenerInjectable = getRequestChannelListenerInjectable({
  channel: refreshClusterAccessibilityAndMetadataChannel,
  getHandler: (di) => {
    const signal = di.inject(gracefulApplicationCloseSignalInjectionToken);

    return async (clusterId) => {
      const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);

      // A cluster that isn't connected is left alone, as connecting refreshes its accessibility
      // anyway.
      if (status.get() === "access-granted") {
        // One after the other: if accessibility can't be refreshed, the request rejects and the
        // metadata stay as they are.
        await di.inject(refreshAccessibilityInjectable, clusterId)(signal);
        await di.inject(refreshMetadataInjectable, clusterId)(signal);
      }
    };
  },
});

export const kubectlVersionListenerInjectable = getRequestChannelListenerInjectable({
  channel: kubectlVersionChannel,
  getHandler: (di) => async (clusterId) => di.inject(clusterVersionInjectionToken, clusterId).get(),
});
