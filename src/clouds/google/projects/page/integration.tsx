/*
 * Adds Google GKE to the Kubernetes environments in the integration preferences. The item is the
 * screen that clouds share, filled with Google's texts and icon, and the cloud it is given ties it
 * to the accounts registered for Google.
 */
import { googleGkeCloud } from "#clouds/accounts/contracts.ts";
import { CloudIntegration, getCloudAccountsConnector } from "#clouds/accounts/page/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { CloudIcon } from "#ui/components/icons/named-icons.tsx";
import {
  integrationPreferencesItemInjectionToken,
  kubernetesEnvironmentsSectionId,
} from "#workspace/integrations/contracts.ts";

/**
 * Made once with the module and not inside the component, so that renders share one connector.
 */
export const gkeProjectsConnector = getCloudAccountsConnector({
  cloud: googleGkeCloud,
  singularName: "project",
  header: "Project",
});

export const gkeIntegrationInjectable = getInjectable({
  id: "gke-integration",
  injectionToken: integrationPreferencesItemInjectionToken,
  instantiate: () => ({
    id: "gke-projects",
    parentId: kubernetesEnvironmentsSectionId,
    orderNumber: 25,
    Component: ({ uiOrigin }) => (
      <CloudIntegration
        cloud={googleGkeCloud}
        uiOrigin={uiOrigin}
        title="Google GKE"
        Icon={CloudIcon}
        description="Automatically discover and connect to Kubernetes clusters across your Google Cloud projects."
        addLabel="Add project"
        connector={gkeProjectsConnector}
      />
    ),
  }),
});
