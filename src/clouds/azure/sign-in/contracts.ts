import type { ObservableMap, ObservableSet } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import {
  getMessageChannel,
  getMessageChannelToMain,
  getRequestChannel,
} from "#core/messaging/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";
import type { Migration } from "#storage/persisted-state/migrations/contracts.ts";

// Who has signed in to Azure, and to which organizations that leads. An organization is a tenant of Microsoft Entra.

/** Who has signed in, without any secret. */
export type AzureAuthenticationRecord = {
  /** The host where he did. */
  readonly authority: string;
  readonly homeAccountId: string;
  readonly tenantId: string;
  readonly username: string;
  readonly clientId: string;
};

export const OrganizationAuthKind = {
  SSO: "sso",
  ClientCredentials: "client-credentials",
} as const;

/** How an organization is reached: by a sign-in, or by the secret of a program, which is on no disk. */
export type AzureOrganizationAuth =
  | { readonly kind: typeof OrganizationAuthKind.SSO; readonly authRecordId: string }
  | { readonly kind: typeof OrganizationAuthKind.ClientCredentials };

export type AzureOrganization = {
  readonly tenantId: string;
  readonly displayName?: string | undefined;
  readonly auth: AzureOrganizationAuth;
};

type AzureOrganizations = ObservableMap<string, AzureOrganization>;

/** The name that the user has given to a subscription. */
export type AzureSubscriptionOverride = {
  readonly authRecordId: string;
  readonly subscription: {
    readonly subscriptionId: string;
    readonly tenantId: string;
    readonly displayName: string;
  };
};

/** Who has signed in, by the ids of their records, which are those of the accounts. */
export const authenticationRecordsInjectionToken =
  getServiceInjectionToken<Promise<ObservableMap<string, AzureAuthenticationRecord>>>("auth-state");

/** The user's organizations, by the ids of their tenants. */
export const organizationsPersistedInjectionToken = getServiceInjectionToken<
  Persisted<AzureOrganizations>
>("azure-organizations-persisted");

export const organizationsStateInjectionToken =
  getServiceInjectionToken<Promise<AzureOrganizations>>("organizations-state");

/** The names that the user has given to subscriptions, by `getSubscriptionKey`. */
export const subscriptionsStateInjectionToken =
  getServiceInjectionToken<Promise<ObservableMap<string, AzureSubscriptionOverride>>>(
    "subscriptions-state",
  );

/** The names that the user has given to resource groups, by `getResourceGroupKey`. */
export const resourceGroupsStateInjectionToken =
  getServiceInjectionToken<Promise<ObservableMap<string, { readonly displayName: string }>>>(
    "resource-groups-state",
  );

/** The tenants that the user has removed, though the sign-in stays that has found them. */
export const removedOrganizationsStateInjectionToken = getServiceInjectionToken<
  Promise<ObservableSet<string>>
>("removed-organizations-state");

export const tenantsStateInjectionToken =
  getServiceInjectionToken<Promise<ObservableMap<string, unknown>>>("tenants-state");

/** Run before anybody reads the organizations. */
export const organizationsMigrationInjectionToken = getInjectionToken2<() => Migration>({
  id: "organizations-migration",
  cardinality: "zero-or-many",
})();

export const getSubscriptionKey = (tenantId: string, subscriptionId: string): string =>
  `${tenantId}-${subscriptionId}`;

export const getResourceGroupKey = (
  tenantId: string,
  subscriptionId: string,
  resourceGroupName: string,
): string => `${tenantId}-${subscriptionId}-${resourceGroupName}`;

/** Why nobody has signed in. The library of Azure names the errors. */
type AzureSignInFailure = { readonly name: string; readonly message: string };

/** Signs the user in, in his browser. Answered when that has ended, however it did. */
export const loginInteractiveBrowserDeviceChannel = getRequestChannel<
  { readonly authorityHost: string } | undefined,
  Result<AzureAuthenticationRecord, AzureSignInFailure>
>("login-interactive-browser");

/** Renews the sign-in that leads to an organization. */
export const reauthenticateChannel = getRequestChannel<
  { readonly tenantId: string },
  Result<undefined, AzureSignInFailure>
>("reauthenticate-channel");

/** The message of a sign-in that nobody waits for any more. */
export const azureSignInCancelled = "Azure sign-in cancelled";

/** Ends the sign-in that is under way. */
export const cancelAzureSignInChannel = getMessageChannelToMain("cancel-azure-sign-in");

export const hasClientCredentialsChannel = getRequestChannel<
  { readonly tenantId: string },
  { readonly hasCredentials: boolean }
>("has-azure-client-credentials");

export const clientCredentialsChangedChannel = getMessageChannel<{
  readonly tenantId: string;
  readonly hasCredentials: boolean;
}>("azure-client-credentials-changed");

/** The secret that the programs of an organization sign in with. */
export type AzureClientCredentials = {
  readonly clientId: string;
  readonly clientSecret: string;
  readonly authorityHost: string;
};

export const getResolvedAzureCredentialsChannel = getRequestChannel<
  string,
  Result<AzureClientCredentials, string>
>("get-resolved-azure-credentials-channel");
