import {
  awsEksCloud,
  type CloudAccount,
  cloudAccountsInjectionToken,
} from "#clouds/accounts/contracts.ts";
import { CloudIntegration, RemoveCloudAccount } from "#clouds/accounts/page/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getIntegrationConnectorBunch } from "#ui/components/connector-tables/integration-connector-bunch.ts";
import { CloudIcon } from "#ui/components/icons/named-icons.tsx";
import {
  integrationPreferencesItemInjectionToken,
  kubernetesEnvironmentsSectionId,
} from "#workspace/integrations/contracts.ts";
import { defaultAwsProfile } from "./contracts.ts";

export const awsProfilesConnector = getIntegrationConnectorBunch<CloudAccount>({
  id: "aws-profiles",
  singularName: "profile",
  getRowId: ({ id }) => id,
  getRowName: ({ name }) => name,
  items: (di) => di.inject(cloudAccountsInjectionToken.for(awsEksCloud)),
  columns: [
    {
      id: "profile",
      header: "Profile",
      isDefaultResizableColumn: true,
      accessorFn: ({ name }) => name.toLowerCase(),
      renderValue: ({ name }) => name,
    },
    {
      id: "remove",
      size: 40,
      renderValue: (profile, param) =>
        profile.name === defaultAwsProfile ? null : (
          <RemoveCloudAccount cloud={awsEksCloud} {...profile} {...param} />
        ),
    },
  ],
});

export const awsIntegrationInjectable = getInjectable({
  id: "aws-profiles-integration",
  injectionToken: integrationPreferencesItemInjectionToken,
  instantiate: () => ({
    id: "aws-profiles",
    parentId: kubernetesEnvironmentsSectionId,
    orderNumber: 15,
    Component: ({ uiOrigin }) => (
      <CloudIntegration
        cloud={awsEksCloud}
        uiOrigin={uiOrigin}
        title="AWS EKS"
        Icon={CloudIcon}
        description="Automatically discover and connect to Kubernetes clusters across your AWS profiles."
        addLabel="Add profile"
        connector={awsProfilesConnector}
      />
    ),
  }),
});
