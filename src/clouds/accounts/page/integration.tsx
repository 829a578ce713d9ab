import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  ConnectorTable,
  ConnectorTableStatus,
} from "#ui/components/connector-tables/connector-table.tsx";
import { DeleteOutlineIcon } from "#ui/components/icons/named-icons.tsx";
import { IntegrationItemLayout } from "#ui/components/layout/integration-item-layout.tsx";
import { addCloudAccountInjectionToken, removeCloudAccountInjectionToken } from "../contracts.ts";
import { CloudIntegration, RemoveCloudAccount } from "./contracts.ts";

export const removeCloudAccount = getInjectableComponent2({
  id: "remove-cloud-account-component",
  injectionToken: RemoveCloudAccount,
  Component: ({ cloud, id, name, uiOrigin }) => {
    const remove = useInject(removeCloudAccountInjectionToken.for(cloud));

    return (
      <DeleteOutlineIcon
        $size="m"
        title={`Remove ${name}`}
        $onClick={() => remove({ id, name }, uiOrigin)}
      />
    );
  },
});

export const cloudIntegration = getInjectableComponent2({
  id: "cloud-integration-component",
  injectionToken: CloudIntegration,
  Component: ({ cloud, connector, addLabel, uiOrigin, ...item }) => {
    const add = useInject(addCloudAccountInjectionToken.for(cloud));

    return (
      <IntegrationItemLayout
        {...item}
        status={<ConnectorTableStatus connector={connector} param={{ uiOrigin }} />}
        details={<ConnectorTable connector={connector} param={{ uiOrigin }} />}
        actions={<PrimaryButton $onClick={() => add(uiOrigin)}>{addLabel}</PrimaryButton>}
      />
    );
  },
});
