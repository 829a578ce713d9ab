/*
 * Decides whether a link may go on to its cluster. An unknown or ready cluster gives true at once.
 * Otherwise the user is asked, and true comes only after the connection has been made.
 */
import { connectClusterForLinkInjectionToken } from "#catalog/clusters/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  connectClusterInjectionToken,
  getReasonOfFailedConnectionInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { clusterIsReadyInjectionToken } from "#kube/clusters/contracts.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";

export const connectClusterForLinkInjectable = provide(
  connectClusterForLinkInjectionToken,
  (di) => async (clusterId) => {
    const name = di.inject(clusterDisplayNameInjectionToken, clusterId).get();

    // What isn't there can't be connected, and its view says so.
    if (name === undefined || di.inject(clusterIsReadyInjectionToken, clusterId).get()) {
      return true;
    }

    // Cancel has the focus, so an Enter meant for a text field doesn't connect.
    const isWanted = await di.inject(confirmInjectionToken)({
      message: `The link leads to the cluster "${name}", which is not connected. Connect it?`,
      labelOk: "Connect",
      // It may come while the user types.
      okButtonProps: { autoFocus: false },
      cancelButtonProps: { autoFocus: true },
    });

    try {
      // A refusal awaits plain `false`: nothing is connected, and the caller gets `false` back.
      await (isWanted && di.injectFactory(connectClusterInjectionToken)(clusterId));
    } catch (error) {
      // The caller gets an error whose message is the readable reason, not the error of the
      // connection.
      throw new Error(await di.inject(getReasonOfFailedConnectionInjectionToken)(clusterId, error));
    }

    return isWanted;
  },
);
