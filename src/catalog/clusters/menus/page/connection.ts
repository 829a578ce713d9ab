/*
 * Awaits a connection and turns its rejection into a notification, so that menu rows can call it
 * without handling errors. Only an abort ends without a word.
 */
import { make } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { isAbortError } from "#core/utilities/errors/errors.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  connectClusterInjectionToken,
  getReasonOfFailedConnectionInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";

/** Connects a cluster that the user has chosen, who therefore hears of a failure. */
export const connectChosenClusterInjectable = make("connect-chosen-cluster", (di) => {
  const connect = di.injectFactory(connectClusterInjectionToken);

  return async (clusterId: string): Promise<void> => {
    try {
      await connect(clusterId);
    } catch (error) {
      // The user has ended it himself, by disconnecting.
      if (isAbortError(error)) {
        return;
      }

      // Name and reason are looked up after the failure, so a connection that succeeds costs
      // neither.
      const name = di.inject(shownClusterInjectionToken, clusterId).name.get();
      const reason = await di.inject(getReasonOfFailedConnectionInjectionToken)(clusterId, error);
      // Only the first notifier is used, and without one the failure stays unshown. The id, such
      // as "connect-prod", is the same for each attempt at a cluster.
      const [showError] = di.injectMany(showErrorNotificationInjectionToken);
      showError?.(`Could not connect to "${name}": ${reason}`, {
        id: `connect-${clusterId}`,
        clusterId,
      });
    }
  };
});
