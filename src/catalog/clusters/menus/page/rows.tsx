/*
 * Draws the rows, each of which injects the function it needs and calls it with the cluster's id
 * on a click. Rows of the cluster's own menu get that id as a prop, while those of the appearance
 * menu find it in `data`, where `AppearanceRow` has put it. The two rows that read observable
 * values are observers, so they redraw while the menu is open.
 */
import { observer } from "mobx-react";
import {
  appearanceMenuKind,
  navigateToClusterSettingsInjectionToken,
  type OfCluster,
  openDeleteClusterDialogInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { iconChoicesInjectionToken } from "#catalog/clusters/page/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { requestClusterDeactivationInjectionToken } from "#kube/clusters/contracts.ts";
import { isClusterConnectableInjectionToken } from "#kube/clusters/records/contracts.ts";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import {
  DropDownMenuAction,
  DropDownMenuSubMenu,
} from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import {
  DeleteOutlineIcon,
  EditIcon,
  PowerSettingsNewIcon,
  SettingsIcon,
} from "#ui/components/icons/named-icons.tsx";
import { connectChosenClusterInjectable } from "./connection.ts";

// The rows that the menus of a cluster have, in the navigator and in the hotbar

export const ConnectionRow = observer(({ clusterId }: OfCluster) => {
  // There are just two states here: a cluster that can't be connected is offered for
  // disconnecting.
  const isConnectable = useInject(isClusterConnectableInjectionToken, clusterId).get();
  // Reports a failed connection itself, so the click may drop the promise.
  const connect = useInject(connectChosenClusterInjectable);
  const disconnect = useInject(requestClusterDeactivationInjectionToken);

  return isConnectable ? (
    <DropDownMenuAction Icon={PowerSettingsNewIcon} $onClick={() => connect(clusterId)}>
      Connect
    </DropDownMenuAction>
  ) : (
    <DropDownMenuAction Icon={PowerSettingsNewIcon} $onClick={() => disconnect(clusterId)}>
      Disconnect
    </DropDownMenuAction>
  );
});

export const SettingsRow = ({ clusterId }: OfCluster) => {
  const showSettings = useInject(navigateToClusterSettingsInjectionToken);

  return (
    <DropDownMenuAction Icon={SettingsIcon} $onClick={() => showSettings({ clusterId })}>
      Cluster Settings
    </DropDownMenuAction>
  );
};

/**
 * The click removes nothing yet, it only opens the dialog for this cluster.
 */
export const RemovalRow = ({ clusterId }: OfCluster) => {
  const openDialog = useInject(openDeleteClusterDialogInjectionToken);

  return (
    <DropDownMenuAction Icon={DeleteOutlineIcon} $onClick={() => openDialog(clusterId)}>
      Remove from Kubeconfig…
    </DropDownMenuAction>
  );
};

/**
 * What is passed as `data` here arrives as the `data` prop of the upload, colour and reset rows.
 * Only the id goes along, not whatever other props the menu gives.
 */
export const AppearanceRow = (data: OfCluster) => (
  <DropDownMenuSubMenu
    Icon={EditIcon}
    menu={dropDownMenu(appearanceMenuKind, { data: { clusterId: data.clusterId } })}
  >
    Appearance
  </DropDownMenuSubMenu>
);

type OfAppearanceMenu = { readonly data: OfCluster };

export const UploadRow = ({ data }: OfAppearanceMenu) => {
  const { upload } = useInject(iconChoicesInjectionToken, data.clusterId);

  return <DropDownMenuAction $onClick={upload}>Upload Icon…</DropDownMenuAction>;
};

export const ColourRow = ({ data }: OfAppearanceMenu) => {
  // The picker takes a position, so the click hands on where the cursor was.
  const { pickColour } = useInject(iconChoicesInjectionToken, data.clusterId);

  return (
    <DropDownMenuAction $onClick={({ cursor }) => pickColour(cursor)}>
      Pick Icon Color…
    </DropDownMenuAction>
  );
};

export const ResetRow = observer(({ data }: OfAppearanceMenu) => {
  // Without a chosen image or colour there is nothing to reset, and the row is disabled.
  const { reset, isChosen } = useInject(iconChoicesInjectionToken, data.clusterId);

  return (
    <DropDownMenuAction $enabled={isChosen.get()} $onClick={reset}>
      Reset Icon
    </DropDownMenuAction>
  );
});
