/*
 * Shows the connected Azure organizations among the integrations, as a table with subscription
 * counts and a row menu. The rows are computed from the connected accounts, and the counts come
 * from walking the entity tree from the root over the organizations to their subscriptions. That
 * walk happens just while the table is unfolded, since watching children is what makes them be
 * listed. Adding and removing go through the cloud account tokens for Azure. The uiOrigin of the
 * surrounding page is passed along to the menu, the actions and telemetry.
 */
import { computed } from "mobx";
import {
  addCloudAccountInjectionToken,
  azureAksCloud,
  cloudAccountsInjectionToken,
  removeCloudAccountInjectionToken,
} from "#clouds/accounts/contracts.ts";
import {
  azureAksOrganizationKind,
  azureAksRootKind,
  azureOrganizationPhases,
  azureSubscriptionKind,
  type OfAzureOrganization,
  organizationRowMenuKind,
} from "#clouds/azure/contracts.ts";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import {
  areChildrenUnanswered,
  entitiesWithKindInjectionToken,
  entityApiVersion,
  isLoadingEntity,
  watchForChildrenOfEntityInjectionToken,
} from "#kube/entities/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  ConnectorTable,
  ConnectorTableStatus,
} from "#ui/components/connector-tables/connector-table.tsx";
import { expandedConnectorTablesInjectable } from "#ui/components/connector-tables/expanded-tables.ts";
import {
  type ConnectorParam,
  getIntegrationConnectorBunch,
} from "#ui/components/connector-tables/integration-connector-bunch.ts";
import {
  dropDownMenu,
  getDropDownMenuItemInjectableBunch,
  getDropDownMenuKindInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { AzureIcon, MoreVerticalIcon } from "#ui/components/icons/named-icons.tsx";
import { IntegrationItemLayout } from "#ui/components/layout/integration-item-layout.tsx";
import { tableId } from "#ui/components/table/contracts.ts";
import {
  integrationPreferencesItemInjectionToken,
  kubernetesEnvironmentsSectionId,
} from "#workspace/integrations/contracts.ts";

/**
 * One line of the table. The tenant id identifies the row, and the name is what the user sees.
 */
type OrganizationRow = {
  readonly tenantId: string;
  readonly name: string;
  /** Nothing while they can't be listed. */
  readonly subscriptionCount: number | undefined;
};

/**
 * Declares the menu that the icon below opens and that the removing item below joins; the three
 * are tied by the same kind.
 */
export const organizationRowMenu = getDropDownMenuKindInjectableBunch({
  id: "azure-aks-organization-row-menu",
  kind: organizationRowMenuKind,
  description: "The menu of an organization of Azure among the integrations.",
});

/**
 * Passes the organization and the origin as the menu's data, which is how an item learns the row
 * it was opened for.
 */
export const OrganizationRowMenu = ({ organization, uiOrigin }: OfAzureOrganization) => (
  <MoreVerticalIcon
    $size="l"
    title={`Actions for ${organization.name}`}
    $dropDownMenu={dropDownMenu(organizationRowMenuKind, { data: { organization, uiOrigin } })}
  />
);

/**
 * Appears in the menu through the shared kind. Its data is what the row's icon supplied.
 */
export const removeAksOrganizationMenuItem = getDropDownMenuItemInjectableBunch({
  id: "remove-aks-organization-menu-item",
  kind: organizationRowMenuKind,
  orderNumber: 10,
  Component: ({ data: { organization, uiOrigin } }) => {
    // The token is narrowed to the Azure cloud, so the removal registered for that cloud is the
    // one that runs.
    const remove = useInject(removeCloudAccountInjectionToken.for(azureAksCloud));

    return (
      <DropDownMenuAction $onClick={() => remove(organization, uiOrigin)}>
        Remove
      </DropDownMenuAction>
    );
  },
});

/**
 * Spelled like the id of the connector below. The rows look this id up among the unfolded tables,
 * so if the two drift apart the counts may stay blank.
 */
export const azureAksTableId = tableId("azure-aks-organizations-table");

/** The organizations with their subscriptions, which are listed for as long as the table is unfolded. */
export const azureOrganizationRowsInjectable = make("azure-organization-rows", (di) => {
  const accounts = di.inject(cloudAccountsInjectionToken.for(azureAksCloud));
  const watchChildren = di.inject(watchForChildrenOfEntityInjectionToken);
  // The root entities are the starting point for finding organizations, because the accounts carry
  // no entity uid to watch children by.
  const roots = di.inject(entitiesWithKindInjectionToken, {
    apiVersion: entityApiVersion,
    kind: azureAksRootKind,
  });

  const expanded = di.inject(expandedConnectorTablesInjectable);

  // Returns a number just when the answer is known to be complete, and undefined otherwise, so
  // that a partial list is not taken for a small count.
  const countSubscriptions = (tenantId: string) => {
    // Checked before the children are watched. Without this early return a folded table would
    // watch them too, and keep the subscriptions being listed for nobody.
    if (!expanded.has(azureAksTableId)) {
      return undefined;
    }

    // Gathers the children of each root and picks the organization by kind and tenant id, since
    // children of another kind could carry the same id.
    const organization = roots
      .get()
      .flatMap(({ metadata }) => watchChildren(metadata.uid).get())
      .find(({ kind, metadata }) => kind === azureAksOrganizationKind && metadata.id === tenantId);
    // The second level of the tree: the organization's own children, or undefined when it was not
    // found.
    const children = organization && watchChildren(organization.metadata.uid).get();

    // The count is withheld when the organization is missing or not in the available phase, when
    // its children are unanswered, or when one of them is a loading entity. With two subscriptions
    // and one loading entity the result is undefined; once that entity is gone it is 2.
    return organization?.status?.phase !== azureOrganizationPhases.available ||
      !children ||
      areChildrenUnanswered(children) ||
      children.some(isLoadingEntity)
      ? undefined
      : children.filter(({ kind }) => kind === azureSubscriptionKind).length;
  };

  // The accounts, the unfolded tables and the children are read inside the computed, so changes to
  // the observable ones among them produce new rows.
  return computed((): readonly OrganizationRow[] =>
    accounts.get().map(({ id, name }) => ({
      tenantId: id,
      name,
      subscriptionCount: countSubscriptions(id),
    })),
  );
});

/**
 * Describes the table to the shared connector components, which take this bunch as their connector
 * prop further down.
 */
export const azureAksConfigBunch = getIntegrationConnectorBunch<OrganizationRow>({
  id: "azure-aks-organizations-table",
  singularName: "account",
  // The tenant id rather than the name, since two organizations may bear the same name.
  getRowId: ({ tenantId }) => tenantId,
  getRowName: ({ name }) => name,
  items: (di) => di.inject(azureOrganizationRowsInjectable),
  columns: [
    {
      id: "organization",
      header: "Organization",
      isDefaultResizableColumn: true,
      // The accessor gives lower case while the cell shows the name as it is: "Dev Team" is
      // compared as "dev team".
      accessorFn: ({ name }) => name.toLowerCase(),
      renderValue: ({ name }) => name,
    },
    {
      id: "subscriptions",
      header: "Subscriptions",
      size: 120,
      accessorFn: ({ subscriptionCount }) => subscriptionCount,
      // The dash stands for an unknown count. Because ?? is used, a known count of 0 is still
      // shown as 0.
      renderValue: ({ subscriptionCount }) => subscriptionCount ?? "–",
    },
    {
      id: "menu",
      size: 40,
      minSize: 40,
      // The row's fields are put back into the id and name shape that the menu and the removal
      // expect.
      renderValue: ({ tenantId, name }, { uiOrigin }) => (
        <OrganizationRowMenu organization={{ id: tenantId, name }} uiOrigin={uiOrigin} />
      ),
    },
  ],
});

/**
 * Contributed through the connector's own token, so it hears of toggles of this table.
 */
export const onAksTableToggleInjectable = getInjectable({
  id: "on-aks-table-toggle",
  injectionToken: azureAksConfigBunch.contributables.onConnectorItemToggledInjectionToken,
  instantiate:
    (di, { uiOrigin }: ConnectorParam) =>
    (isExpanded: boolean) => {
      // Folding the table is not told to telemetry.
      if (isExpanded) {
        di.inject(tellTelemetryInjectionToken)({
          name: "integrations",
          action: "aks-connected-accounts-table-expand",
          userInteraction: true,
          params: { uiOrigin },
        });
      }
    },
});

/**
 * The token lets the preferences item below name its component without referring to the
 * implementation.
 */
export const azureAksIntegrationItemInjectionToken = getInjectionTokenComponent2<ConnectorParam>({
  id: "azure-aks-integration-item",
})();

export const azureAksIntegrationItem = getInjectableComponent2({
  id: "azure-aks-integration-item-component",
  injectionToken: azureAksIntegrationItemInjectionToken,
  Component: (param) => {
    // Starts the adding registered for the Azure cloud, with the page's origin passed on when the
    // button is clicked.
    const add = useInject(addCloudAccountInjectionToken.for(azureAksCloud));

    return (
      <IntegrationItemLayout
        data-testid="azure-aks-integration-item"
        title="Azure AKS"
        Icon={AzureIcon}
        description="Automatically discover and connect to Kubernetes clusters across your Azure accounts."
        status={<ConnectorTableStatus connector={azureAksConfigBunch} param={param} />}
        details={<ConnectorTable connector={azureAksConfigBunch} param={param} />}
        actions={
          <PrimaryButton $onClick={() => add(param.uiOrigin)}>Add Azure Account</PrimaryButton>
        }
      />
    );
  },
});

/**
 * Places the item under the Kubernetes environments section; the order number decides its position
 * among its siblings there.
 */
export const addAksAccountIntegrationInjectable = getInjectable({
  id: "add-aks-account-integration-preferences-item",
  injectionToken: integrationPreferencesItemInjectionToken,
  instantiate: () => ({
    id: "add-aks-account",
    parentId: kubernetesEnvironmentsSectionId,
    orderNumber: 20,
    Component: azureAksIntegrationItemInjectionToken,
  }),
});
