/*
 * Removes an Azure organization from the application, after asking the user. The menu item and the
 * question are built by helpers shared with other cloud accounts; what is specific to Azure is the
 * request, the event name and the texts. The account's id serves as the tenant id throughout.
 */
import { azureAksCloud, type CloudAccount, toDistinctName } from "#clouds/accounts/contracts.ts";
import {
  disconnectAndRemoveAccountInjectionToken,
  getAskingRemovalInjectable,
  getRemoveMenuItemInjectableBunch,
} from "#clouds/accounts/page/contracts.ts";
import { azureAksOrganizationKind, removeAksOrganizationChannel } from "#clouds/azure/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";

/**
 * Hands the shared routine what it needs and returns its promise.
 */
export const removeAzureOrganizationInjectable = make(
  "remove-azure-organization",
  (di) =>
    ({ id: tenantId }: CloudAccount, uiOrigin: string): Promise<void> =>
      di.inject(disconnectAndRemoveAccountInjectionToken)({
        kind: azureAksOrganizationKind,
        id: tenantId,
        // A function instead of a started request, so that the shared routine decides when the
        // removal is sent.
        remove: () =>
          di.inject(requestFromChannelInjectionToken)(removeAksOrganizationChannel, { tenantId }),
        eventName: "azure-organization-remove",
        uiOrigin,
        messages: {
          notDisconnected: "Failed to disconnect clusters for Azure AKS organization.",
          removed: "Azure AKS organization removed successfully.",
          notRemoved: () =>
            "Failed to remove Azure AKS organization. Disconnect from all clusters first and try again.",
        },
      }),
);

/**
 * Wraps the removal above in a question. The distinct name is used so that the user can tell which
 * organization is meant.
 */
export const askToRemoveAzureOrganizationInjectable = getAskingRemovalInjectable(
  "ask-to-remove-azure-organization",
  (organization) =>
    `Remove the organization ${toDistinctName(organization)} and its clusters from Ostrel? Nothing changes in Azure.`,
  removeAzureOrganizationInjectable,
);

/**
 * Tied to the organization's entity kind and to the Azure cloud.
 */
export const removeMenuItem = getRemoveMenuItemInjectableBunch({
  cloud: azureAksCloud,
  kind: azureAksOrganizationKind,
});
