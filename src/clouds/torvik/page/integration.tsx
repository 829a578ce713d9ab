/*
 * Adds Torvik to the integrations in the preferences, among the Kubernetes environments. The item
 * only fills the integration screen that clouds share with Torvik's texts, while the cloud and the
 * connector link it to the accounts.
 */
import { CloudIntegration, getCloudAccountsConnector } from "#clouds/accounts/page/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { CloudIcon } from "#ui/components/icons/named-icons.tsx";
import {
  integrationPreferencesItemInjectionToken,
  kubernetesEnvironmentsSectionId,
} from "#workspace/integrations/contracts.ts";
import { torvikCloud } from "../contracts.ts";

/**
 * Made once outside the component and exported, since the feature registers what this module
 * exports.
 */
export const torvikClustersConnector = getCloudAccountsConnector({
  cloud: torvikCloud,
  singularName: "cluster",
  header: "Cluster",
});

export const torvikIntegrationInjectable = getInjectable({
  id: "torvik-integration",
  injectionToken: integrationPreferencesItemInjectionToken,
  instantiate: () => ({
    id: "torvik-clusters",
    parentId: kubernetesEnvironmentsSectionId,
    orderNumber: 30,
    // The origin is passed through, so that the shared screen knows which part of the interface it
    // was opened from.
    Component: ({ uiOrigin }) => (
      <CloudIntegration
        cloud={torvikCloud}
        uiOrigin={uiOrigin}
        title="Torvik"
        Icon={CloudIcon}
        description="Connect to the Kubernetes clusters of your Torvik engines with your username and password."
        addLabel="Add cluster"
        connector={torvikClustersConnector}
      />
    ),
  }),
});
