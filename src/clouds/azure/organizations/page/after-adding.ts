/*
 * Asks for the tenants to be reloaded and then shows the cloud account that has the given tenant
 * id.
 */
import { showNewCloudAccountInjectionToken } from "#clouds/accounts/page/contracts.ts";
import { azureAksOrganizationKind, triggerReloadTenantsChannel } from "#clouds/azure/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";

/** Lists a new organization in the catalog, and takes the user there. */
export const showNewAzureOrganizationInjectable = make(
  "show-new-azure-organization",
  (di) =>
    async ({ tenantId }: { readonly tenantId: string }): Promise<void> => {
      // Sent before the wait below, so the reload is already requested when the account is about
      // to be shown.
      di.inject(sendMessageToChannelInjectionToken)(triggerReloadTenantsChannel);
      await di.inject(showNewCloudAccountInjectionToken)(azureAksOrganizationKind, tenantId);
    },
);
