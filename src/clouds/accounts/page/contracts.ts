import { type ComponentType, createElement } from "react";
import {
  canRenameEntityInjectionToken,
  onEntityClickRegistrationInjectionToken,
  onEntityCreateRegistrationInjectionToken,
  startRenamingEntityInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getEntityMenuItemInjectableBunch } from "#catalog/navigator/page/rows/contracts.ts";
import { navigatorItemDropDownMenuOrderNumbers } from "#catalog/navigator-items/contracts.ts";
import type { Injectable } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";
import {
  type ConnectorParam,
  getIntegrationConnectorBunch,
  type IntegrationConnectorBunch,
} from "#ui/components/connector-tables/integration-connector-bunch.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import type { NamedIcon } from "#ui/components/icons/named-icons.tsx";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import {
  addCloudAccountInjectionToken,
  type CloudAccount,
  cloudAccountsInjectionToken,
  removeCloudAccountInjectionToken,
} from "../contracts.ts";

type OfCloud = { readonly cloud: string };

/** The name that telemetry has for the tree in which users see their clouds. */
export const navigatorUiOrigin = "navigator";

/** The ways to add an account in the folder of a cloud: in its menu, by its button, and by the leaf of an empty one. */
export const getAddingInNavigatorInjectableBunch = ({
  cloud,
  rootKind,
  placeholderKind,
  label,
}: {
  readonly cloud: string;
  readonly rootKind: string;
  readonly placeholderKind: string;
  /** "Add project" */
  readonly label: string;
}) => {
  const root = { apiVersion: entityApiVersion, kind: rootKind };
  const token = addCloudAccountInjectionToken.for(cloud);

  return getInjectableBunch({
    menuItem: getEntityMenuItemInjectableBunch({
      id: `add-${cloud}-account-menu-item`,
      appliesTo: root,
      orderNumber: navigatorItemDropDownMenuOrderNumbers.item,
      Component: () => {
        const add = useInject(token);

        return createElement(DropDownMenuAction, { $onClick: () => add(navigatorUiOrigin) }, label);
      },
    }),
    button: getInjectable({
      id: `add-${cloud}-account-button`,
      injectionToken: onEntityCreateRegistrationInjectionToken,
      instantiate: (di) => ({
        ...root,
        tooltip: label,
        disabledNameInput: true,
        onCreate: async () => di.inject(token)(navigatorUiOrigin),
      }),
    }),
    leaf: getInjectable({
      id: `click-on-add-${cloud}-account`,
      injectionToken: onEntityClickRegistrationInjectionToken,
      instantiate: (di) => ({
        apiVersion: entityApiVersion,
        kind: placeholderKind,
        onClick: () => di.inject(token)(navigatorUiOrigin),
      }),
    }),
  });
};

/** A menu item that renames the entities of a kind, as F2 does. */
export const getRenameMenuItemInjectableBunch = ({
  id,
  kind,
}: {
  readonly id: string;
  readonly kind: string;
}) =>
  getEntityMenuItemInjectableBunch({
    id,
    appliesTo: { apiVersion: entityApiVersion, kind },
    orderNumber: navigatorItemDropDownMenuOrderNumbers.item,
    Component: ({ entity }: { readonly entity: Entity }) => {
      const canRename = useInject(canRenameEntityInjectionToken);
      const startRenaming = useInject(startRenamingEntityInjectionToken);
      const trailing = createElement("small", { "aria-hidden": true }, "F2");

      return canRename(entity)
        ? createElement(
            DropDownMenuAction,
            { $onClick: () => startRenaming(entity), trailing },
            "Rename",
          )
        : null;
    },
  });

/** A menu item that removes the accounts of a cloud, which are entities of a kind. */
export const getRemoveMenuItemInjectableBunch = ({
  cloud,
  kind,
  canRemove = () => true,
}: OfCloud & { readonly kind: string; readonly canRemove?: (entity: Entity) => boolean }) =>
  getEntityMenuItemInjectableBunch({
    id: `remove-${cloud}-account-menu-item`,
    appliesTo: { apiVersion: entityApiVersion, kind },
    orderNumber: navigatorItemDropDownMenuOrderNumbers.item + 30,
    Component: ({ entity }: { readonly entity: Entity }) => {
      const remove = useInject(removeCloudAccountInjectionToken.for(cloud));

      return canRemove(entity)
        ? createElement(
            DropDownMenuAction,
            { $onClick: () => remove(entity.metadata, navigatorUiOrigin) },
            "Remove",
          )
        : null;
    },
  });

type Removal = (account: CloudAccount, uiOrigin: string) => Promise<void>;

/** The removal of an account, once the user has said yes. */
export const getAskingRemovalInjectable = (
  id: string,
  getQuestion: (account: CloudAccount) => string,
  removal: Injectable<() => Removal>,
) =>
  make(
    id,
    (di): Removal =>
      async (account, uiOrigin) => {
        const isSure = await di.inject(confirmInjectionToken)({
          labelOk: "Remove",
          message: getQuestion(account),
        });

        if (isSure) {
          await di.inject(removal)(account, uiOrigin);
        }
      },
  );

/** Takes the user to what he has added, once the catalog has it, and opens it. */
export const showNewCloudAccountInjectionToken =
  getServiceInjectionToken<(kind: string, id: string) => Promise<void>>("show-new-cloud-account");

/** Disconnects the clusters of an account, removes it, and tells the user and telemetry how that went. */
export const disconnectAndRemoveAccountInjectionToken = getServiceInjectionToken<
  (account: {
    readonly kind: string;
    readonly id: string;
    readonly remove: () => Promise<Result<unknown, { readonly message: string }>>;
    /** What telemetry calls the removal. */
    readonly eventName: string;
    readonly uiOrigin: string;
    readonly messages: {
      readonly notDisconnected: string;
      readonly removed: string;
      readonly notRemoved: (reason: string) => string;
    };
  }) => Promise<void>
>("disconnect-and-remove-account");

/** Begins to remove an account. */
export const RemoveCloudAccount = getInjectionTokenComponent2<
  OfCloud & CloudAccount & ConnectorParam
>({ id: "remove-cloud-account" })();

/** The accounts of a cloud as a table, by their names. */
export const getCloudAccountsConnector = ({
  cloud,
  singularName,
  header,
}: OfCloud & { readonly singularName: string; readonly header: string }) =>
  getIntegrationConnectorBunch<CloudAccount>({
    id: `${cloud}-accounts`,
    singularName,
    getRowId: ({ id }) => id,
    getRowName: ({ name }) => name,
    items: (di) => di.inject(cloudAccountsInjectionToken.for(cloud)),
    columns: [
      {
        id: "name",
        header,
        isDefaultResizableColumn: true,
        accessorFn: ({ name }) => name.toLowerCase(),
        renderValue: ({ name }) => name,
      },
      {
        id: "remove",
        size: 40,
        renderValue: (account, param) =>
          createElement(RemoveCloudAccount, { cloud, ...account, ...param }),
      },
    ],
  });

/** A cloud among the integrations, with its accounts. */
export const CloudIntegration = getInjectionTokenComponent2<
  OfCloud &
    ConnectorParam & {
      readonly title: string;
      readonly Icon: NamedIcon | ComponentType;
      readonly description: string;
      readonly addLabel: string;
      readonly connector: IntegrationConnectorBunch<CloudAccount>;
    }
>({ id: "cloud-integration" })();
