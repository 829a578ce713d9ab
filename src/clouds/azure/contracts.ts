import { getNavigatorItemKind, type NavigatorItem } from "#catalog/navigator-items/contracts.ts";
import type { CloudAccount } from "#clouds/accounts/contracts.ts";
import type { AzureOrganization, AzureOrganizationAuth } from "#clouds/azure/sign-in/contracts.ts";
import { getMessageChannelToMain, getRequestChannel } from "#core/messaging/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";

// What main and windows agree on for the clusters of Azure. In the catalog they lie in their resource groups, these
// in their subscriptions, and these in the user's organizations.

export const azureAksRootKind = "AZUREAKSRoot";
export const azureAksOrganizationKind = "AZUREAKSOrganization";
export const azureSubscriptionKind = "AzureSubscription";
export const azureResourceGroupKind = "AzureResourceGroup";

export type OfAzureOrganization = {
  readonly organization: CloudAccount;
  readonly uiOrigin: string;
};

/** The menu of an organization among the integrations. */
export const organizationRowMenuKind = getDropDownMenuKind<OfAzureOrganization>()(
  "azure-aks-organization-row-menu",
);

/** Stands in the place of the organizations of a user who has none. */
export const azureAksAddOrganizationPlaceholderKind = "AZUREAKSAddOrganizationPlaceholder";

export type AzureOrganizationSpec = {
  readonly tenantId: string;
  readonly displayName?: string | undefined;
  readonly auth: AzureOrganizationAuth;
};

export type AzureSubscriptionSpec = {
  readonly subscriptionId: string;
  readonly displayName?: string | undefined;
  readonly tenantId?: string | undefined;
};

export type AzureResourceGroupSpec = {
  readonly resourceGroupName: string;
  readonly subscriptionId: string;
  readonly subscriptionName?: string | undefined;
  readonly tenantId: string;
};

/** The phases of an organization that say what keeps it from being listed. */
export const azureOrganizationPhases = {
  available: "available",
  signInNeeded: "sign-in-needed",
  secretNeeded: "secret-needed",
} as const;

export const nameOfAzureOrganization = ({
  displayName,
  tenantId,
}: Pick<AzureOrganization, "displayName" | "tenantId">): string =>
  displayName || tenantId.split("-").slice(0, 2).join("-");

// The rows in the navigator

export const azureAksNavigatorItemKind = getNavigatorItemKind<NavigatorItem, []>()("azure-aks");

export const azureOrganizationNavigatorItemKind = getNavigatorItemKind<
  NavigatorItem,
  [tenantId: string]
>()("azure-organization");

export const azureSubscriptionNavigatorItemKind = getNavigatorItemKind<
  NavigatorItem,
  [subscriptionId: string]
>()("azure-subscription");

export const azureResourceGroupNavigatorItemKind = getNavigatorItemKind<
  NavigatorItem,
  [subscriptionId: string, resourceGroupName: string]
>()("azure-resource-group");

// What windows ask of main

/** Lists the organizations anew. */
export const triggerReloadTenantsChannel = getMessageChannelToMain("trigger-reload-tenants");

export const triggerReloadAzureSubscriptionsChannel = getMessageChannelToMain(
  "trigger-reload-azure-subscriptions",
);

type Done = Result<undefined, Error>;

export const addAksOrganizationWithClientCredentialsChannel = getRequestChannel<
  {
    readonly tenantId: string;
    readonly clientId: string;
    readonly clientSecret: string;
    readonly authorityHost?: string | undefined;
  },
  Done
>("add-aks-organization-with-client-credentials");

export const removeAksOrganizationChannel = getRequestChannel<{ readonly tenantId: string }, Done>(
  "remove-aks-organization",
);

export const renameAksSubscriptionChannel = getRequestChannel<
  {
    readonly subscriptionName: string;
    readonly newSubscriptionName: string;
    readonly tenantId: string;
    readonly subscriptionId: string;
  },
  Done
>("rename-aks-subscription");

export const renameAksResourceGroupChannel = getRequestChannel<
  AzureResourceGroupSpec & { readonly newName: string },
  Done
>("rename-aks-resource-group");

export const renameAksOrganizationChannel = getRequestChannel<
  { readonly tenantId: string; readonly newName: string },
  Done
>("rename-aks-organization");

/** A folder by which the command-line tool of Azure works on a subscription, as the user who has signed in. */
export const getAzureConfigDirChannel = getRequestChannel<
  { readonly tenantId: string; readonly subscriptionId: string },
  Result<string, string>
>("get-azure-config-dir-channel");
