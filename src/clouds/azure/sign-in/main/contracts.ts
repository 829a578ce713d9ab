import type { TokenCredential, TokenCredentialOptions } from "@azure/identity";
import type { ObservableMap, ObservableSet } from "mobx";
import type { AzureCloud } from "#clouds/azure/known-clouds/contracts.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type {
  AzureAuthenticationRecord,
  AzureClientCredentials,
  AzureOrganization,
} from "../contracts.ts";

/** The options that the credentials of a cloud are made with. */
export type AzureCredentialOptions = {
  readonly authorityHost: string;
  readonly disableInstanceDiscovery: boolean;
  readonly additionalPolicies: NonNullable<TokenCredentialOptions["additionalPolicies"]>;
};

export const getAzureCredentialConfigInjectionToken = getServiceInjectionToken<
  (cloud: AzureCloud) => AzureCredentialOptions
>("get-azure-credential-config");

/**
 * Gets tokens for somebody who has signed in earlier, in the tenant that is named here. When the sign-in has died,
 * it opens the browser, or fails with an "AuthenticationRequiredError" if that is disabled.
 */
export const getInteractiveBrowserCredentialInjectionToken = getServiceInjectionToken<
  (
    options: AzureCredentialOptions,
    account: AzureAuthenticationRecord,
    disableAutomaticAuthentication: boolean,
  ) => Promise<TokenCredential>
>("get-interactive-browser-credential");

type StoredAuthRecord =
  | { readonly outcome: "found"; readonly storedAuthRecord: AzureAuthenticationRecord }
  | {
      readonly outcome: "organization-without-sso" | "auth-record-missing" | "no-organization";
    };

export const getStoredAuthRecordForTenantInjectionToken = getServiceInjectionToken<
  (tenantId: string) => Promise<StoredAuthRecord>
>("get-stored-auth-record-for-tenant");

export type AzureTenant = { readonly tenantId?: string; readonly displayName?: string };

/** The tenants that a credential leads to. */
export const getTenantsInjectionToken =
  getServiceInjectionToken<
    (
      credential: TokenCredential,
      cloud: AzureCloud,
    ) => Promise<{ readonly value: readonly AzureTenant[] }>
  >("get-azure-tenants");

export const persistOrganizationInjectionToken = getServiceInjectionToken<
  (organization: AzureOrganization) => Promise<void>
>("persist-azure-organization");

export type ListFromAzure = <Item>(
  credential: TokenCredential,
  cloud: AzureCloud,
  /** "/subscriptions?api-version=2020-01-01" */
  path: string,
) => Promise<readonly Item[]>;

/** Asks the management API of a cloud for a list, with all of its pages. */
export const listFromAzureInjectionToken =
  getServiceInjectionToken<ListFromAzure>("list-from-azure");

/** Forgets all tokens of a sign-in. */
export const forgetAzureTokensInjectionToken =
  getServiceInjectionToken<(authRecordId: string) => Promise<void>>("forget-azure-tokens");

/** The ids of the tenants and of the sign-ins for which the user has to sign in anew. */
export const azureSignInNeededInjectionToken =
  getServiceInjectionToken<ObservableSet<string>>("azure-sign-in-needed");

/** The credentials of the programs that sign in by a secret, by their tenants. They are on no disk. */
export const clientCredentialsCacheInjectionToken = getServiceInjectionToken<
  ObservableMap<string, TokenCredential>
>("client-credentials-cache");

export const rawClientCredentialsParamsCacheInjectionToken = getServiceInjectionToken<
  ObservableMap<string, AzureClientCredentials>
>("raw-client-credentials-params-cache");

/** Makes such a credential, and remembers it. Whether the secret is good shows when it is used. */
export const loginWithClientCredentialsInjectionToken = getServiceInjectionToken<
  (
    tenantId: string,
    clientId: string,
    clientSecret: string,
    authorityHost: string,
  ) => Promise<TokenCredential>
>("login-with-client-credentials");

/** The credential that leads to an organization. Throws when none does. */
export const getAzureAccessInjectionToken =
  getServiceInjectionToken<
    (tenantId: string) => Promise<{
      readonly credential: TokenCredential;
      readonly cloud: AzureCloud;
      /** That of the sign-in, or the tenant's. */
      readonly authRecordId: string;
    }>
  >("get-azure-access");
