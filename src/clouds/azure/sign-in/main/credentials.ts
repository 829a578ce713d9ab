/*
 * Finds the credential that leads to a tenant. The lookup goes from the organization to the
 * sign-in record it names; a record found there leads to a browser credential that is kept for
 * later calls, while an organization without SSO falls back on the map of client secret
 * credentials. The options made here send requests through the configured proxy agent. Browser
 * credentials are also wrapped, so that an outage surfaces as itself and not as a need to sign in.
 */
import type { TokenCredential } from "@azure/identity";
import { getAzureCloudForAuthorityHost } from "#clouds/azure/known-clouds/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";
import {
  authenticationRecordsInjectionToken,
  OrganizationAuthKind,
  organizationsStateInjectionToken,
} from "../contracts.ts";
import {
  type AzureCredentialOptions,
  clientCredentialsCacheInjectionToken,
  getAzureAccessInjectionToken,
  getAzureCredentialConfigInjectionToken,
  getInteractiveBrowserCredentialInjectionToken,
  getStoredAuthRecordForTenantInjectionToken,
  rawClientCredentialsParamsCacheInjectionToken,
} from "./contracts.ts";
import { loadAzureIdentityInjectable } from "./kept-tokens.ts";

export const getAzureCredentialConfigInjectable = provide(
  getAzureCredentialConfigInjectionToken,
  (di) => {
    const agent = di.inject(configuredProxyAgentInjectionToken);

    return ({ id, authorityHost }) => ({
      authorityHost,
      // The public cloud knows no authority but those of Microsoft.
      disableInstanceDiscovery: id === "custom",
      additionalPolicies: [
        {
          position: "perRetry",
          policy: {
            name: "ostrel-proxy",
            // Runs at perRetry, so the agent is set for each attempt and not just for the first.
            sendRequest: (request, next) => {
              request.agent = agent;

              return next(request);
            },
          },
        },
      ],
    });
  },
);

type Policy = AzureCredentialOptions["additionalPolicies"][number];

/** For the library, whatever keeps it from a token means that the user has to sign in: an unplugged cable, too. */
const createOutageWatch = () => {
  // Links the two halves returned below: the policy notes an outage, and watch reads it when
  // getToken fails. Both halves have to come from the same call, or the note is not seen.
  let outage: Error | undefined;

  const policy: Policy = {
    position: "perCall",
    policy: {
      name: "ostrel-outage",
      sendRequest: async (request, next) => {
        try {
          const response = await next(request);

          // Such responses don't throw here, so they are noted and passed on. A 503 counts as an
          // outage; a 400 does not, so the library's own error reaches the caller.
          if (response.status === 429 || response.status >= 500) {
            outage = new Error(`${new URL(request.url).host} answered with ${response.status}`);
          }

          return response;
        } catch (error) {
          outage = error as Error;

          throw error;
        }
      },
    },
  };

  const watch = (credential: TokenCredential): TokenCredential => ({
    getToken: async (...request) => {
      // Clears what an earlier call noted, or an old outage would hide the reason for this
      // failure.
      outage = undefined;

      try {
        return await credential.getToken(...request);
      } catch (error) {
        throw outage ?? error;
      }
    },
  });

  return { policy, watch };
};

export const getInteractiveBrowserCredentialInjectable = provide(
  getInteractiveBrowserCredentialInjectionToken,
  (di) => {
    const credentials = new Map<string, TokenCredential>();

    return async (options, account, disableAutomaticAuthentication) => {
      // The account includes the tenant id, so one sign-in that leads to two tenants gets two
      // credentials. The flag is in the key because a credential that may open the browser must
      // not go to a caller who has disabled that.
      const key = JSON.stringify([options.authorityHost, account, disableAutomaticAuthentication]);
      const { InteractiveBrowserCredential } = await di.inject(loadAzureIdentityInjectable)();
      const { policy, watch } = createOutageWatch();

      // Each asks anew where its authority is, so they are kept.
      return credentials.getOrInsertComputed(key, () =>
        watch(
          new InteractiveBrowserCredential({
            ...options,
            additionalPolicies: [...options.additionalPolicies, policy],
            authenticationRecord: account,
            clientId: account.clientId,
            tenantId: account.tenantId,
            disableAutomaticAuthentication,
            tokenCachePersistenceOptions: { enabled: true, name: account.homeAccountId },
          }),
        ),
      );
    };
  },
);

export const getStoredAuthRecordForTenantInjectable = provide(
  getStoredAuthRecordForTenantInjectionToken,
  (di) => async (tenantId) => {
    const organization = (await di.inject(organizationsStateInjectionToken)).get(tenantId);

    if (!organization) {
      return { outcome: "no-organization" };
    }

    if (organization.auth.kind !== OrganizationAuthKind.SSO) {
      return { outcome: "organization-without-sso" };
    }

    const records = await di.inject(authenticationRecordsInjectionToken);
    const storedAuthRecord = records.get(organization.auth.authRecordId);

    return storedAuthRecord
      ? { outcome: "found", storedAuthRecord }
      : { outcome: "auth-record-missing" };
  },
);

export const getAzureAccessInjectable = provide(
  getAzureAccessInjectionToken,
  (di) => async (tenantId) => {
    const stored = await di.inject(getStoredAuthRecordForTenantInjectionToken)(tenantId);

    if (stored.outcome === "found") {
      const { storedAuthRecord } = stored;
      const cloud = getAzureCloudForAuthorityHost(storedAuthRecord.authority);
      // The record's tenant id gives way to the one asked for, so that tokens are for that tenant.
      // homeAccountId stays, and with it the name that tokens are kept under, so the tenants of
      // one sign-in share an entry. With true, a dead sign-in fails instead of opening the
      // browser.
      const credential = await di.inject(getInteractiveBrowserCredentialInjectionToken)(
        di.inject(getAzureCredentialConfigInjectionToken)(cloud),
        { ...storedAuthRecord, tenantId },
        true,
      );

      return { credential, cloud, authRecordId: storedAuthRecord.homeAccountId };
    }

    const credential = di.inject(clientCredentialsCacheInjectionToken).get(tenantId);

    // A cached credential alone is not enough: with no stored organization, or an SSO one whose
    // record is missing, this throws even if the map has an entry.
    if (stored.outcome !== "organization-without-sso" || !credential) {
      throw new Error(`Nobody has signed in to the Azure organization ${tenantId}`);
    }

    const { authorityHost } =
      di.inject(rawClientCredentialsParamsCacheInjectionToken).get(tenantId) ?? {};

    return {
      credential,
      cloud: getAzureCloudForAuthorityHost(authorityHost),
      authRecordId: tenantId,
    };
  },
);
