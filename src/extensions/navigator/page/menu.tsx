/*
 * Makes the menu items of an installed extension, from details to uninstalling. Each goes through
 * getItem, which registers one component in two menus: the extension's own, where the record comes
 * with the menu's data, and that of the navigator row, where it is looked up by id. An item
 * renders nothing when the record or the navigator's actions lack what it needs, so the menu holds
 * only what applies to the extension. The origin of the interface travels along to the called
 * action.
 */
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { getNavigatorItemMenuItemInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  type InstalledExtensionRecord,
  installedExtensionMenuKind,
} from "#extensions/installed/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { getDropDownMenuItemInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { extensionsNavigatorActionsInjectable } from "./actions.ts";
import { installedExtensionKind } from "./kind-names.ts";
import { installedExtensionsOfNavigatorInjectable, uiOrigin as navigatorOrigin } from "./rows.tsx";
import {
  blockedInstallationText,
  getUpdateRowText,
  getWithheldUpdateText,
} from "./update-texts.ts";

/**
 * Both menus have to supply this shape, so that an item needn't know in which of them it stands.
 */
type ItemProps = {
  readonly data: { readonly record: InstalledExtensionRecord; readonly uiOrigin: string };
};

/** Stands in the menu of the extension, and in that of its row in the navigator. */
const getItem = (id: string, orderNumber: number, Component: ComponentType<ItemProps>) =>
  getInjectableBunch({
    ofExtension: getDropDownMenuItemInjectableBunch({
      id: `installed-extension-menu-${id}`,
      kind: installedExtensionMenuKind,
      orderNumber,
      Component,
    }),
    ofRow: getNavigatorItemMenuItemInjectableBunch({
      id: `installed-extension-row-menu-${id}`,
      forItemsOfKind: installedExtensionKind,
      orderNumber,
      Component: observer(({ data: { ids } }) => {
        // The row's menu knows only the path of ids, whose last is the extension's own. Reading
        // the list within an observer keeps the item current while the menu is open.
        const record = useInject(installedExtensionsOfNavigatorInjectable)
          .get()
          .find((other) => other.id === ids.at(-1));

        // The remark that nothing is installed has the same item kind but no record, so its menu
        // gets none of these items.
        return record && <Component data={{ record, uiOrigin: navigatorOrigin }} />;
      }),
    }),
  });

/**
 * The order numbers go up in tens, which leaves room to put another item between two of them.
 */
export const detailsItem = getItem("details", 10, ({ data: { record, uiOrigin } }) => (
  <DropDownMenuAction $onClick={() => void record.openDetails(uiOrigin)}>
    Show details
  </DropDownMenuAction>
));

const UpdateItem = observer(({ data: { record, uiOrigin } }: ItemProps) => {
  const { update } = useInject(extensionsNavigatorActionsInjectable);
  const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);
  const { name, availableUpdate, activity } = record;

  // Without an update the item is shown only if there is a reason to tell, and then disabled with
  // that reason as its tooltip. An extension that is simply up to date gets no item.
  if (!availableUpdate) {
    const reason = getWithheldUpdateText(record);

    return (
      reason && (
        <DropDownMenuAction $enabled={false} $tooltip={reason}>
          Update
        </DropDownMenuAction>
      )
    );
  }

  // Safe mode goes before a running activity. Either one disables the item and takes the place of
  // the tooltip that describes the update.
  const blockedBecause = isBlocked ? blockedInstallationText : activity;

  // An update meant to fit or to be permitted may lead to another version than the newest, so the
  // label names it, as in "Switch to 1.4.0".
  return (
    update && (
      <DropDownMenuAction
        $enabled={!blockedBecause}
        $tooltip={blockedBecause ?? getUpdateRowText(record)}
        $onClick={() => void update({ name, uiOrigin })}
      >
        {availableUpdate.toFit || availableUpdate.toPermit
          ? `Switch to ${availableUpdate.version}`
          : "Update"}
      </DropDownMenuAction>
    )
  );
});

export const updateItem = getItem("update", 20, UpdateItem);

export const turnOffItem = getItem("turn-off", 30, ({ data: { record, uiOrigin } }) => {
  const { status, setDisabled } = record;
  // Serves as both label and direction. For "disabled" it is "Turn on", so setDisabled gets false;
  // "withheld" gives "Try again" and false as well. Any other status finds nothing here, which
  // gives "Turn off" and true.
  const turnOn = { disabled: "Turn on", withheld: "Try again" }[status as string];

  // Records without setDisabled can't be switched, and so have no such item.
  return (
    setDisabled && (
      <DropDownMenuAction {...forUserAlone} $onClick={() => void setDisabled(!turnOn, uiOrigin)}>
        {turnOn ?? "Turn off"}
      </DropDownMenuAction>
    )
  );
});

/**
 * Here and in the items below, the method's presence on the record decides whether the item
 * exists. The optional call in the handler covers a method that has gone by the time of the click.
 */
export const editItem = getItem(
  "edit",
  40,
  ({ data: { record, uiOrigin } }) =>
    record.openForDevelopment && (
      <DropDownMenuAction $onClick={() => void record.openForDevelopment?.(uiOrigin)}>
        Edit
      </DropDownMenuAction>
    ),
);

export const publishItem = getItem(
  "publish",
  50,
  ({ data: { record, uiOrigin } }) =>
    record.publish && (
      <DropDownMenuAction $onClick={() => void record.publish?.(uiOrigin)}>
        Publish
      </DropDownMenuAction>
    ),
);

/**
 * Sharing needs both the action and an extension of public origin. It is passed by name, not as a
 * record.
 */
const ShareItem = ({ data: { record, uiOrigin } }: ItemProps) => {
  const { share } = useInject(extensionsNavigatorActionsInjectable);

  return (
    share &&
    record.origin === "Public" && (
      <DropDownMenuAction $onClick={() => void share({ name: record.name, uiOrigin })}>
        Share
      </DropDownMenuAction>
    )
  );
};

export const shareItem = getItem("share", 60, ShareItem);

/**
 * Asks for the same as sharing and for a repository URL too, since without one there is nothing to
 * clone from.
 */
const CloneItem = ({ data: { record, uiOrigin } }: ItemProps) => {
  const { clone } = useInject(extensionsNavigatorActionsInjectable);

  return (
    clone &&
    record.origin === "Public" &&
    record.repositoryUrl && (
      <DropDownMenuAction $onClick={() => void clone({ name: record.name, uiOrigin })}>
        Clone
      </DropDownMenuAction>
    )
  );
};

export const cloneItem = getItem("clone", 70, CloneItem);

/**
 * Shown when the extension can be uninstalled or when there is a reason why it can't. With only
 * removalBlockedBecause, the item is disabled and its tooltip gives that reason.
 */
export const uninstallItem = getItem(
  "uninstall",
  80,
  ({ data: { record, uiOrigin } }) =>
    (record.uninstall || record.removalBlockedBecause) && (
      <DropDownMenuAction
        $enabled={record.uninstall !== undefined}
        $tooltip={record.removalBlockedBecause}
        $onClick={() => void record.uninstall?.(uiOrigin)}
      >
        Uninstall
      </DropDownMenuAction>
    ),
);
