/*
 * Answers kubectl's request for credentials to an AKS cluster. It finds the sign-in for the
 * tenant, gets a management token with it and asks Azure for the cluster's own credentials. If
 * these hold a client certificate, that is the answer; otherwise a second token, meant for the
 * cluster itself, is fetched and returned. Failures are thrown, and describeError words them for
 * the user.
 */
import { type ExecCredentialStatus, getTokenStatus } from "#clouds/accounts/contracts.ts";
import { getTokenCommandInjectableBunch } from "#clouds/accounts/main/contracts.ts";
import { getAzureCloudForAuthorityHost } from "#clouds/azure/known-clouds/contracts.ts";
import {
  type AzureAuthenticationRecord,
  authenticationRecordsInjectionToken,
} from "#clouds/azure/sign-in/contracts.ts";
import {
  getAzureCredentialConfigInjectionToken,
  getInteractiveBrowserCredentialInjectionToken,
  getStoredAuthRecordForTenantInjectionToken,
} from "#clouds/azure/sign-in/main/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { type FetchResponse, StatusCodeError } from "#core/fetch/contracts.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { kindOfError } from "#core/utilities/errors/errors.ts";
import {
  extractClientCertCredentials,
  fetchCredentialsInjectable,
  MissingClientCertError,
} from "./cluster-credentials.ts";

/** The application that all AKS clusters ask whether a token is good. */
const aksServerScope = "6dae42f8-4368-4678-94ff-3960e28e3630/.default";

/**
 * Told by the text of the answer, since the status alone doesn't separate this from a lack of
 * rights. An error without a body doesn't match.
 */
const isAboutLocalAccounts = (error: unknown) =>
  error instanceof StatusCodeError &&
  /disable local accounts|disableLocalAccounts/.test(error.body ?? "");

const isForbidden = (error: unknown) => error instanceof StatusCodeError && error.status === 403;

/**
 * Gives undefined when the credentials are readable but hold no client certificate, which tells
 * the caller to go on with a token. An answer that isn't JSON, or any other error while
 * extracting, is thrown.
 */
const readCertificate = async (
  answer: FetchResponse,
): Promise<ExecCredentialStatus | undefined> => {
  const body = await answer.json();

  if (!body.isOk) {
    throw new Error(`Failed to parse credential response: ${formatUnknownError(body.error)}`);
  }

  try {
    return extractClientCertCredentials(body.value);
  } catch (error) {
    if (error instanceof MissingClientCertError) {
      return undefined;
    }

    throw error;
  }
};

export const findAuthRecordInjectable = make(
  "find-azure-auth-record-for-token",
  (di) =>
    async (tenantId: string): Promise<AzureAuthenticationRecord> => {
      // The organization stored for the tenant decides first. Two outcomes end here with advice to
      // the user, because another account's sign-in would be no proper substitute for an
      // organization that is known.
      const stored = await di.inject(getStoredAuthRecordForTenantInjectionToken)(tenantId);

      switch (stored.outcome) {
        case "found":
          return stored.storedAuthRecord;
        case "organization-without-sso":
          throw new Error(
            `The Azure organization for tenant ${tenantId} was added with client credentials, which cannot be used from a kubeconfig. Re-add the organization in Ostrel by signing in.`,
          );
        case "auth-record-missing":
          throw new Error(
            `The Azure account for tenant ${tenantId} has been signed out of Ostrel. Re-authenticate the organization in Ostrel.`,
          );
      }

      // Reached when the outcome is none of the above, which the texts below treat as no
      // organization for the tenant. A record is then used only if it is the sole one: none or two
      // of them end in an error, as nothing tells which of several belongs to the tenant.
      const records = await di.inject(authenticationRecordsInjectionToken);
      const [only, ...others] = records.values();

      if (!only) {
        throw new Error("No authentication records found. Please sign in to Azure first.");
      }

      if (others.length > 0) {
        throw new Error(
          `No Azure organization found for tenant ${tenantId}. Re-add the organization in Ostrel to sign in again.`,
        );
      }

      di.inject(logWarningInjectionToken)(
        `No Azure organization found for tenant ${tenantId}; using the only signed-in Azure account for the kubeconfig token`,
      );

      return only;
    },
);

export const aksTokenCommand = getTokenCommandInjectableBunch({
  use: "get-aks-token <cluster-name> <resource-group> <subscription-id> <tenant-id>",
  short: "Get AKS token",
  long: "Get AKS token for Azure Kubernetes Service authentication",
  missing: [
    "Cluster name not specified",
    "Resource group name not specified",
    "Subscription ID not specified",
    "Tenant ID not specified",
  ],
  failure: "Failed to get AKS token",
  describeError: (error) =>
    kindOfError(error) === "AuthenticationRequiredError"
      ? 'Azure authentication expired and could not be refreshed automatically. Re-authenticate by clicking the lock icon ("SSO required, click to login") next to your Azure organization in the Catalog, then reconnect to the cluster.'
      : String(error),
  getStatus:
    (di) =>
    async ([clusterName = "", resourceGroupName = "", subscriptionId = "", tenantId = ""]) => {
      const record = await di.inject(findAuthRecordInjectable)(tenantId);
      const cloud = getAzureCloudForAuthorityHost(record.authority);
      const getAzureCredentialConfig = di.inject(getAzureCredentialConfigInjectionToken);
      // The tenant of the cluster replaces the one in the record, so the tokens are issued for
      // that tenant even if the account signed in through another.
      const credential = await di.inject(getInteractiveBrowserCredentialInjectionToken)(
        getAzureCredentialConfig(cloud),
        { ...record, tenantId },
        true,
      );
      // This token serves only the requests to Azure's management endpoint and is not what kubectl
      // receives.
      const managementToken = await credential.getToken(cloud.managementScope);

      if (!managementToken) {
        throw new Error("Failed to get Azure RM access token");
      }

      const request = {
        subscriptionId,
        resourceGroupName,
        clusterName,
        token: managementToken.token,
        managementEndpoint: cloud.managementEndpoint,
      };
      const fetchCredentials = di.inject(fetchCredentialsInjectable);
      // Admin credentials are tried first, and the answer is replaced by that of the second
      // request where one is made, so the checks below apply to whichever came last.
      let answer = await fetchCredentials(request, "listClusterAdminCredential");

      // A 403 for lack of rights may still allow the user credentials. If local accounts are
      // disabled, this request is skipped and the token is used.
      if (!answer.isOk && isForbidden(answer.error) && !isAboutLocalAccounts(answer.error)) {
        answer = await fetchCredentials(request, "listClusterUserCredential");
      }

      // Disabled local accounts are the one failure that passes, because a token works without
      // them. A 404, for example, ends here.
      if (!answer.isOk && !isAboutLocalAccounts(answer.error)) {
        throw new Error(`Failed to get cluster credentials: ${formatUnknownError(answer.error)}`);
      }

      // Undefined both after that tolerated failure and when the credentials hold no certificate;
      // the two cases go on alike.
      const certificate = answer.isOk ? await readCertificate(answer.value) : undefined;

      if (certificate) {
        return certificate;
      }

      // Asked of the same credential but with the scope of the AKS server, as a token is good only
      // for the application it was issued to.
      const token = await credential.getToken(aksServerScope);

      if (!token) {
        throw new Error("Failed to get Azure AD token for AKS");
      }

      // The timestamp is in milliseconds, as Date expects. The expiry is handed on with the token
      // so that kubectl can tell when to ask again.
      return getTokenStatus(token.token, new Date(token.expiresOnTimestamp));
    },
});
