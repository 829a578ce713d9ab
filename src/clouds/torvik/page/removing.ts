/*
 * Disconnects a cluster, asks over a channel for its removal, and notifies the user of the
 * outcome. The second injectable puts a question in front of this, and is given the first one as
 * the removal to carry out.
 */
import type { CloudAccount } from "#clouds/accounts/contracts.ts";
import { getAskingRemovalInjectable } from "#clouds/accounts/page/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { disconnectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { removeTorvikClusterChannel } from "../contracts.ts";

export const removeTorvikClusterInjectable = make(
  "remove-torvik-cluster",
  (di) =>
    async ({ id: clusterId, name }: CloudAccount): Promise<void> => {
      const disconnect = await di.inject(disconnectClusterInjectionToken);
      // Awaited before the removal is requested. If it rejects, the cluster is not removed and
      // neither notification appears.
      await disconnect(clusterId);
      const removed = await di.inject(requestFromChannelInjectionToken)(
        removeTorvikClusterChannel,
        { clusterId },
      );

      // A failed answer becomes a notification and not an exception, so the promise resolves in
      // both cases.
      if (removed.success) {
        di.inject(showSuccessNotificationInjectionToken)(`Torvik cluster ${name} removed`);
      } else {
        di.inject(showErrorNotificationInjectionToken)(
          `Failed to remove Torvik cluster: ${removed.error}`,
        );
      }
    },
);

export const askToRemoveTorvikClusterInjectable = getAskingRemovalInjectable(
  "ask-to-remove-torvik-cluster",
  ({ name }) => `Remove the cluster ${name} from Ostrel? Nothing changes in the cluster.`,
  removeTorvikClusterInjectable,
);
