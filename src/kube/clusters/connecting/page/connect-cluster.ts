/*
 * Connects a cluster from a window: waits until it is known, asks for its activation, then watches
 * its status until it is ready or has failed. A ready cluster is left alone unless a new
 * connection is forced.
 */
import { when } from "mobx";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  type ClusterConnectionStatus,
  clusterConnectionStatusInjectionToken,
  clusterInjectionToken,
  clusterIsReadyInjectionToken,
  requestClusterActivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import { connectClusterInjectionToken } from "../contracts.ts";

/**
 * Statuses without an entry here don't count as failures, so the wait for a result goes on through
 * them.
 */
const failures: { readonly [Status in ClusterConnectionStatus]?: string } = {
  offline: "connection-error",
  error: "connection-error",
  "access-denied": "auth-error",
};

export const connectClusterInjectable = getInjectable2({
  id: "connect-cluster",
  injectionToken: connectClusterInjectionToken,
  transient: true,
  consumptions: [
    clusterConnectionStatusInjectionToken,
    clusterInjectionToken,
    clusterIsReadyInjectionToken,
    requestClusterActivationInjectionToken,
  ],
  instantiate:
    (di) =>
    async (clusterId, { force = false } = {}) => {
      const cluster = di.inject(clusterInjectionToken)(clusterId);
      const status = di.inject(clusterConnectionStatusInjectionToken)(clusterId);
      const isReady = di.inject(clusterIsReadyInjectionToken)(clusterId);
      const activate = di.inject(requestClusterActivationInjectionToken)();
      await when(() => cluster.get() !== undefined);

      if (isReady.get() && !force) {
        return;
      }

      // What has failed begins anew.
      const isReconnect = force || failures[status.get()] !== undefined;
      // After "offline", for example, the request carries force even if the caller didn't ask for
      // it. Otherwise the key is left out.
      await activate({ clusterId, ...(isReconnect && { force: true }) });
      // Main has told of the new state before it answered.
      await when(() => isReady.get() || failures[status.get()] !== undefined);
      const failure = failures[status.get()];

      if (failure) {
        throw new Error(`Could not connect to cluster "${clusterId}": ${failure}`);
      }
    },
});
