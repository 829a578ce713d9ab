import type { CloudAccount } from "#clouds/accounts/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { disconnectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import { removeTorvikClusterChannel } from "../contracts.ts";

export const askToRemoveTorvikClusterInjectable = make(
  "ask-to-remove-torvik-cluster",
  (di) =>
    async ({ id: clusterId, name }: CloudAccount): Promise<void> => {
      const isSure = await di.inject(confirmInjectionToken)({
        labelOk: "Remove",
        message: `Remove the cluster ${name} from Ostrel? Nothing changes in the cluster.`,
      });

      if (!isSure) {
        return;
      }

      const disconnect = await di.inject(disconnectClusterInjectionToken);
      await disconnect(clusterId);
      const removed = await di.inject(requestFromChannelInjectionToken)(
        removeTorvikClusterChannel,
        { clusterId },
      );

      if (removed.success) {
        di.inject(showSuccessNotificationInjectionToken)(`Torvik cluster ${name} removed`);
      } else {
        di.inject(showErrorNotificationInjectionToken)(
          `Failed to remove Torvik cluster: ${removed.error}`,
        );
      }
    },
);
