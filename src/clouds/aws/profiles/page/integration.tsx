import {
  awsEksCloud,
  type CloudAccount,
  cloudAccountsInjectionToken,
} from "#clouds/accounts/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  ConnectorTable,
  ConnectorTableStatus,
} from "#ui/components/connector-tables/connector-table.tsx";
import {
  type ConnectorParam,
  getIntegrationConnectorBunch,
} from "#ui/components/connector-tables/integration-connector-bunch.ts";
import { CloudIcon, DeleteOutlineIcon } from "#ui/components/icons/named-icons.tsx";
import { IntegrationItemLayout } from "#ui/components/layout/integration-item-layout.tsx";
import {
  integrationPreferencesItemInjectionToken,
  kubernetesEnvironmentsSectionId,
} from "#workspace/integrations/contracts.ts";
import { askToRemoveAwsProfileInjectable } from "./changing.ts";
import { defaultAwsProfile, openAddAwsProfileDialogInjectionToken } from "./contracts.ts";

const RemoveProfile = ({ id, name, uiOrigin }: CloudAccount & ConnectorParam) => {
  const askToRemove = useInject(askToRemoveAwsProfileInjectable);

  return name === defaultAwsProfile ? null : (
    <DeleteOutlineIcon
      $size="m"
      title={`Remove ${name}`}
      $onClick={() => askToRemove(id, uiOrigin)}
    />
  );
};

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
      renderValue: (profile, param) => <RemoveProfile {...profile} {...param} />,
    },
  ],
});

const AwsProfilesConnector = (param: ConnectorParam) => {
  const openDialog = useInject(openAddAwsProfileDialogInjectionToken);

  return (
    <IntegrationItemLayout
      title="AWS EKS"
      Icon={CloudIcon}
      description="Automatically discover and connect to Kubernetes clusters across your AWS profiles."
      status={<ConnectorTableStatus connector={awsProfilesConnector} param={param} />}
      details={<ConnectorTable connector={awsProfilesConnector} param={param} />}
      actions={
        <PrimaryButton $onClick={() => openDialog(param.uiOrigin)}>Add profile</PrimaryButton>
      }
    />
  );
};

export const awsIntegrationInjectable = getInjectable({
  id: "aws-profiles-integration",
  injectionToken: integrationPreferencesItemInjectionToken,
  instantiate: () => ({
    id: "aws-profiles",
    parentId: kubernetesEnvironmentsSectionId,
    orderNumber: 15,
    Component: AwsProfilesConnector,
  }),
});
