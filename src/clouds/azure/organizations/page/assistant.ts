/*
 * Gives the AI chat what it needs to work on an AKS cluster: a text that says where the cluster
 * is, and environment variables for its terminal sessions. Both start from one lookup that reads
 * tenant, subscription and region from the cluster's spec. The text adds the display name found
 * among the listed subscriptions. The environment adds sign-in variables, chosen by how the
 * tenant's organization authenticates.
 */
import {
  getCloudAiContextInjectable,
  requestClusterSpec,
} from "#clouds/assistant/page/contracts.ts";
import {
  type AzureOrganizationSpec,
  type AzureSubscriptionSpec,
  azureAksOrganizationKind,
  azureSubscriptionKind,
  getAzureConfigDirChannel,
} from "#clouds/azure/contracts.ts";
import { getResolvedAzureCredentialsChannel } from "#clouds/azure/sign-in/contracts.ts";
import { getTerminalSkillEnvInjectionToken } from "#core/ai-chat/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  entityApiVersion,
  requestEntitiesWithKindInjectionToken,
} from "#kube/entities/contracts.ts";

/**
 * The cluster's spec is cast to this without a check, so each field is optional and callers must
 * cope with its absence.
 */
type Place = {
  readonly azureTenantId?: string;
  readonly azureSubscriptionId?: string;
  readonly azureLocation?: string;
};

/** Where in Azure a cluster is. Empty for clusters from elsewhere. */
export const findAzurePlaceOfClusterInjectable = make(
  "find-azure-place-of-cluster",
  (di) =>
    async (clusterId: string): Promise<Place> =>
      ((await requestClusterSpec(di, clusterId)) ?? {}) as Place,
);

export const aksAiContextInjectable = getCloudAiContextInjectable({
  id: "aks-ai-context",
  distribution: "aks",
  // Runs for a cluster id and returns the lines of the context. Unknown parts become the word
  // "unknown", so the lines keep their shape.
  describe: async (di, clusterId) => {
    const { azureSubscriptionId, azureLocation } = await di.inject(
      findAzurePlaceOfClusterInjectable,
    )(clusterId);
    const subscriptions = await di.inject(requestEntitiesWithKindInjectionToken)({
      apiVersion: entityApiVersion,
      kind: azureSubscriptionKind,
    });
    // Stays falsy when the cluster has no subscription id or when no listed subscription matches
    // it. With id "s1" and no match, the line below reads "unknown (s1)".
    const displayName =
      azureSubscriptionId &&
      subscriptions
        .map(({ spec }) => spec as AzureSubscriptionSpec)
        .find(({ subscriptionId }) => subscriptionId === azureSubscriptionId)?.displayName;

    return [
      "This is an Azure AKS (Azure Kubernetes Service) cluster.",
      `Azure Subscription: ${displayName || "unknown"} (${azureSubscriptionId || "unknown"})`,
      `Azure Region: ${azureLocation || "unknown"}`,
      "When suggesting commands or troubleshooting, you can reference Azure-specific tools and commands such as:",
      "- `az aks` CLI commands (e.g., `az aks show`, `az aks get-credentials`, `az aks scale`)",
      "- Azure Monitor and Container Insights for logs and metrics",
      "- Azure Active Directory (Entra ID) for RBAC and access control",
      "- Azure Resource Manager for infrastructure management",
      "IMPORTANT: When using the terminal-skill, do NOT run `az login` or any interactive authentication commands. The `az` CLI is already authenticated via the AZURE_CONFIG_DIR environment variable that is injected into the terminal session. Authentication is handled automatically by Ostrel.",
    ];
  },
});

export const getTerminalSkillEnvForAzureInjectable = getInjectable({
  id: "get-terminal-skill-env-for-azure",
  injectionToken: getTerminalSkillEnvInjectionToken,
  instantiate: (di) => {
    const request = di.inject(requestFromChannelInjectionToken);

    // Finds the variables that sign the terminal in to a tenant. A failed request yields an empty
    // object instead of an error, so the session still gets the variables for the place.
    const getSignIn = async (
      tenantId: string,
      subscriptionId = "",
    ): Promise<Readonly<Record<string, string>>> => {
      const organizations = await di.inject(requestEntitiesWithKindInjectionToken)({
        apiVersion: entityApiVersion,
        kind: azureAksOrganizationKind,
      });
      // Matched by tenant id. When no organization is found, both checks below fail and no sign-in
      // variables are added.
      const organization = organizations
        .map(({ spec }) => spec as AzureOrganizationSpec)
        .find((spec) => spec.tenantId === tenantId);

      if (organization?.auth.kind === "client-credentials") {
        // The entity's spec tells just the kind of sign-in here; the client id, secret and
        // authority host are requested when the environment is built.
        const credentials = await request(getResolvedAzureCredentialsChannel, tenantId);

        return credentials.isOk
          ? {
              AZURE_CLIENT_ID: credentials.value.clientId,
              AZURE_CLIENT_SECRET: credentials.value.clientSecret,
              AZURE_AUTHORITY_HOST: credentials.value.authorityHost,
            }
          : {};
      }

      // The folder is requested per tenant and subscription, so a cluster without a subscription
      // id gets no folder even with single sign-on.
      if (organization?.auth.kind === "sso" && subscriptionId) {
        const folder = await request(getAzureConfigDirChannel, { tenantId, subscriptionId });

        return folder.isOk ? { AZURE_CONFIG_DIR: folder.value } : {};
      }

      return {};
    };

    return async ({ clusterId }) => {
      const { azureTenantId, azureSubscriptionId, azureLocation } = await di.inject(
        findAzurePlaceOfClusterInjectable,
      )(clusterId);

      // Without a tenant the result is empty, which covers clusters from elsewhere. Spreading an
      // undefined or empty value adds no key: tenant "t1" with region "westeurope" and no
      // subscription gives AZURE_TENANT_ID and AZURE_DEFAULTS_LOCATION, followed by the sign-in
      // variables.
      return azureTenantId
        ? {
            AZURE_TENANT_ID: azureTenantId,
            ...(azureSubscriptionId && { AZURE_SUBSCRIPTION_ID: azureSubscriptionId }),
            ...(azureLocation && { AZURE_DEFAULTS_LOCATION: azureLocation }),
            ...(await getSignIn(azureTenantId, azureSubscriptionId)),
          }
        : {};
    };
  },
});
