import type { AccessToken } from "@azure/identity";
import { getAzureConfigDirChannel } from "#clouds/azure/contracts.ts";
import type { AzureCloud } from "#clouds/azure/known-clouds/contracts.ts";
import {
  type AzureAuthenticationRecord,
  OrganizationAuthKind,
  organizationsStateInjectionToken,
} from "#clouds/azure/sign-in/contracts.ts";
import {
  getAzureAccessInjectionToken,
  getStoredAuthRecordForTenantInjectionToken,
} from "#clouds/azure/sign-in/main/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import {
  ensureDirectoryInjectable,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";

/** Keeps an id from leading out of the folder. */
const isPlainName = (id: string) => /^[\w-][\w.-]*$/.test(id);

/**
 * The folder of an organization for the command-line tool of Azure. Each subscription has one of its own in it: the
 * tool knows one at a time, and several terminals may be open.
 */
export const getAzureConfigFolderInjectable = make(
  "get-azure-config-folder",
  (di) =>
    async (tenantId: string, ...subscription: readonly string[]): Promise<string> =>
      di.inject(joinPathsInjectionToken)(
        await di.inject(directoryForUserDataInjectionToken),
        "features/azure-aks/azure-config",
        tenantId,
        ...subscription,
      ),
);

const createProfile = (
  cloud: AzureCloud,
  { username }: AzureAuthenticationRecord,
  tenantId: string,
  subscriptionId: string,
) => ({
  subscriptions: [
    {
      id: subscriptionId,
      name: subscriptionId,
      state: "Enabled",
      user: { name: username, type: "user" },
      isDefault: true,
      tenantId,
      environmentName: cloud.commandLineName,
    },
  ],
});

const commandLineClientId = "04b07795-8ddb-461a-bbee-02f9e1bf7b46";

/** Lets the tool act as the user for as long as one token holds. It gets nothing that it could renew that by. */
const createTokenCache = (
  cloud: AzureCloud,
  { homeAccountId, username }: AzureAuthenticationRecord,
  tenantId: string,
  { token, expiresOnTimestamp }: AccessToken,
) => {
  const { host } = new URL(cloud.authorityHost);
  const account = { home_account_id: homeAccountId, environment: host, realm: tenantId };
  const expiration = String(Math.floor(expiresOnTimestamp / 1000));

  return {
    AccessToken: {
      token: {
        ...account,
        credential_type: "AccessToken",
        client_id: commandLineClientId,
        // The tool asks for one of these, which are the same to Azure.
        target: [cloud.managementEndpoint, "https://management.core.windows.net"]
          .flatMap((resource) => [`${resource}/.default`, `${resource}//.default`])
          .join(" "),
        secret: token,
        token_type: "Bearer",
        cached_at: String(Math.floor(Date.now() / 1000)),
        expires_on: expiration,
        extended_expires_on: expiration,
      },
    },
    Account: {
      account: {
        ...account,
        username,
        local_account_id: homeAccountId.split(".", 1).join(),
        authority_type: "MSSTS",
      },
    },
  };
};

export const getAzureConfigDirAnswer = getRequestChannelListenerInjectable({
  channel: getAzureConfigDirChannel,
  getHandler: (di) => {
    const writeFile = di.inject(writeFileAtomicallyInjectionToken);
    const joinPaths = di.inject(joinPathsInjectionToken);

    return async ({ tenantId, subscriptionId }) => {
      const organization = (await di.inject(organizationsStateInjectionToken)).get(tenantId);

      if (!organization) {
        return result.error(`No organization found for tenant ${tenantId}`);
      }

      if (organization.auth.kind !== OrganizationAuthKind.SSO) {
        return result.error(`Organization for tenant ${tenantId} does not use SSO authentication`);
      }

      const stored = await di.inject(getStoredAuthRecordForTenantInjectionToken)(tenantId);

      if (stored.outcome !== "found") {
        return result.error(`No authentication record found for tenant ${tenantId}`);
      }

      if (!isPlainName(tenantId) || !isPlainName(subscriptionId)) {
        return result.error(`No Azure subscription has the id "${subscriptionId}"`);
      }

      const { credential, cloud } = await di.inject(getAzureAccessInjectionToken)(tenantId);
      const token = await withTryForResult(() => credential.getToken(cloud.managementScope))();

      if (!token.isOk || !token.value) {
        return result.error(
          `Failed to get an access token: ${formatUnknownError(token.isOk ? "none given" : token.error)}`,
        );
      }

      const folder = await di.inject(getAzureConfigFolderInjectable)(tenantId, subscriptionId);
      const made = await di.inject(ensureDirectoryInjectable)(folder, { mode: 0o700 });

      if (!made.isOk) {
        return result.error(
          `Failed to create azure config directory: ${formatUnknownError(made.error)}`,
        );
      }

      const { storedAuthRecord } = stored;
      const profile = createProfile(cloud, storedAuthRecord, tenantId, subscriptionId);
      const cache = createTokenCache(cloud, storedAuthRecord, tenantId, token.value);

      for (const [name, text, failure] of [
        ["azureProfile.json", JSON.stringify(profile, undefined, 2), "azureProfile.json"],
        ["config", `[cloud]\nname = ${cloud.commandLineName}\n`, "the Azure CLI config"],
        ["msal_token_cache.json", JSON.stringify(cache), "the Azure CLI token"],
      ] as const) {
        const written = await writeFile(joinPaths(folder, name), text, { mode: 0o600 });

        if (!written.isOk) {
          return result.error(`Failed to write ${failure}: ${formatUnknownError(written.error)}`);
        }
      }

      return result.ok(folder);
    };
  },
});
