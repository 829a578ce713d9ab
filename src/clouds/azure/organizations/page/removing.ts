import type { CloudAccount } from "#clouds/accounts/contracts.ts";
import { azureAksOrganizationKind, removeAksOrganizationChannel } from "#clouds/azure/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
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
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";

export const removeAzureOrganizationInjectable = make("remove-azure-organization", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const showError = di.inject(showErrorNotificationInjectionToken);
  const showSuccess = di.inject(showSuccessNotificationInjectionToken);
  const tell = di.inject(tellTelemetryInjectionToken);

  return async ({ id: tenantId }: CloudAccount, uiOrigin: string): Promise<void> => {
    const tellOfEnd = (action: string) =>
      tell({
        name: "azure-organization-remove",
        action,
        userInteraction: true,
        params: { uiOrigin },
      });
    const organizations = await di.inject(requestEntitiesWithKindInjectionToken)({
      apiVersion: entityApiVersion,
      kind: azureAksOrganizationKind,
    });
    const organization = organizations.find(({ metadata }) => metadata.id === tenantId);

    if (organization) {
      const disconnectClusters = await di.inject(disconnectClustersForEntityInjectionToken);
      const disconnected = await disconnectClusters(organization.metadata.uid);

      if (!disconnected.isOk) {
        tellOfEnd("error");
        showError("Failed to disconnect clusters for Azure AKS organization.");

        return;
      }
    }

    const removed = await request(removeAksOrganizationChannel, { tenantId });

    if (removed.isOk) {
      tellOfEnd("success");
      showSuccess("Azure AKS organization removed successfully.");
    } else {
      tellOfEnd("error");
      showError(
        "Failed to remove Azure AKS organization. Disconnect from all clusters first and try again.",
      );
    }
  };
});

export const askToRemoveAzureOrganizationInjectable = make(
  "ask-to-remove-azure-organization",
  (di) =>
    async (organization: CloudAccount, uiOrigin: string): Promise<void> => {
      const isSure = await di.inject(confirmInjectionToken)({
        labelOk: "Remove",
        message: `Remove the organization ${organization.name} and its clusters from Ostrel? Nothing changes in Azure.`,
      });

      if (isSure) {
        await di.inject(removeAzureOrganizationInjectable)(organization, uiOrigin);
      }
    },
);
