import { provide } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { disconnectClustersForEntityInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  entityApiVersion,
  requestEntitiesWithKindInjectionToken,
} from "#kube/entities/contracts.ts";
import { disconnectAndRemoveAccountInjectionToken } from "./contracts.ts";

export const disconnectAndRemoveAccountInjectable = provide(
  disconnectAndRemoveAccountInjectionToken,
  (di) => {
    const showError = di.inject(showErrorNotificationInjectionToken);
    const showSuccess = di.inject(showSuccessNotificationInjectionToken);
    const tell = di.inject(tellTelemetryInjectionToken);

    return async ({ kind, id, remove, eventName, uiOrigin, messages }) => {
      const tellOfEnd = (action: string) =>
        tell({ name: eventName, action, userInteraction: true, params: { uiOrigin } });
      const accounts = await di.inject(requestEntitiesWithKindInjectionToken)({
        apiVersion: entityApiVersion,
        kind,
      });
      const account = accounts.find(({ metadata }) => metadata.id === id);

      if (account) {
        const disconnectClusters = await di.inject(disconnectClustersForEntityInjectionToken);
        const disconnected = await disconnectClusters(account.metadata.uid);

        if (!disconnected.isOk) {
          tellOfEnd("error");
          showError(messages.notDisconnected);

          return;
        }
      }

      const removed = await remove();

      if (removed.isOk) {
        tellOfEnd("success");
        showSuccess(messages.removed);
      } else {
        tellOfEnd("error");
        showError(messages.notRemoved(removed.error.message));
      }
    };
  },
);
