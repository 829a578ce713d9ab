/*
 * Lists the rows of a cluster's menu once and makes two menu items of each, one for the navigator
 * and one for the hotbar. The navigator's item finds the cluster through the ids of the item it
 * belongs to, while the hotbar's gets the cluster's id directly. Pages within a cluster get the
 * settings row alone. The appearance row opens a menu of its own kind, whose three items are
 * declared last.
 */
import { computed } from "mobx";
import type { ComponentType } from "react";
import {
  appearanceMenuKind,
  clusterNavigatorItemKind,
  clusterPageNavigatorItemKind,
  type OfCluster,
} from "#catalog/clusters/contracts.ts";
import {
  clusterHotbarItemMenuOrderNumbers,
  getClusterHotbarItemMenuItemInjectableBunch,
} from "#catalog/clusters/hotbar/contracts.ts";
import {
  navigatorItemDropDownMenuOrderNumbers as inNavigator,
  type NavigatorItemOfKind,
} from "#catalog/navigator-items/contracts.ts";
import { getNavigatorItemMenuItemInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { clusterRecordInjectionToken } from "#kube/clusters/records/contracts.ts";
import {
  getDropDownMenuItemInjectableBunch,
  getDropDownMenuKindInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import { isLocalClusterInjectable } from "./is-local.ts";
import {
  AppearanceRow,
  ColourRow,
  ConnectionRow,
  RemovalRow,
  ResetRow,
  SettingsRow,
  UploadRow,
} from "./rows.tsx";

/**
 * These numbers place the rows in the hotbar's menu. The navigator has a set of its own, so a row
 * may stand elsewhere there.
 */
const { connection, clusterSettings, removeFromKubeconfig, appearance } =
  clusterHotbarItemMenuOrderNumbers;

/** The rows that clusters have wherever they are shown. */
const rows: readonly {
  /**
   * Used unchanged in the navigator, while the hotbar's item adds "-in-hotbar", which keeps the
   * two ids of a row apart.
   */
  readonly id: string;
  readonly orderNumber: number;
  /**
   * The removal row borrows the navigator's number for appearance and adds 10, so changing that
   * number moves both rows.
   */
  readonly inNavigator: number;
  readonly Component: ComponentType<OfCluster>;
  /**
   * Left out for rows that suit clusters of every origin.
   */
  readonly onlyIfLocal?: true;
}[] = [
  {
    id: "cluster-connection-menu-item",
    orderNumber: connection,
    inNavigator: inNavigator.item,
    Component: ConnectionRow,
  },
  {
    id: "show-cluster-settings-for-cluster-menu-item",
    orderNumber: clusterSettings,
    inNavigator: inNavigator.clusterSettings,
    Component: SettingsRow,
  },
  {
    id: "cluster-appearance-menu-item",
    orderNumber: appearance,
    inNavigator: inNavigator.appearance,
    Component: AppearanceRow,
  },
  {
    id: "remove-cluster-from-kubeconfig-menu-item",
    orderNumber: removeFromKubeconfig,
    inNavigator: inNavigator.appearance + 10,
    Component: RemovalRow,
    onlyIfLocal: true,
  },
];

/** The ids of everything in a cluster begin with that of the cluster. */
const forNavigator =
  (Row: ComponentType<OfCluster>) =>
  ({ data: { ids } }: { readonly data: NavigatorItemOfKind }) => <Row clusterId={ids[0] ?? ""} />;

export const clusterMenuRows = getInjectableBunch(
  rows.map(({ id, orderNumber, inNavigator: navigatorOrderNumber, Component, onlyIfLocal }) =>
    getInjectableBunch({
      inNavigator: getNavigatorItemMenuItemInjectableBunch({
        id,
        forItemsOfKind: clusterNavigatorItemKind,
        orderNumber: navigatorOrderNumber,
        // The label is read from the entity that the navigator item carries. A row for local
        // clusters stays hidden if the item has no entity.
        isVisible: ({ entity }) => !onlyIfLocal || Boolean(entity?.metadata.labels.isLocal),
        Component: forNavigator(Component),
      }),
      inHotbar: getClusterHotbarItemMenuItemInjectableBunch({
        id: `${id}-in-hotbar`,
        orderNumber,
        consumptions: [clusterRecordInjectionToken],
        // The hotbar knows only an id, so both the label and the cluster's existence have to be
        // looked up.
        isVisible: (di, clusterId) => {
          const isLocal = di.inject(isLocalClusterInjectable)(clusterId);
          // What is pinned may be gone.
          const cluster = di.inject(clusterRecordInjectionToken)(clusterId);

          // For a cluster that exists but isn't local, the connection row gives true and the
          // removal row false. Once the record is gone, both give false. Reading inside the
          // computed lets the answer follow such changes.
          return computed(() => cluster.get() !== undefined && (!onlyIfLocal || isLocal.get()));
        },
        Component,
      }),
    }),
  ),
);

/**
 * The ids of a page also start with that of its cluster, so the same adapter finds the cluster
 * here.
 */
export const settingsRowOfPages = getNavigatorItemMenuItemInjectableBunch({
  id: "show-cluster-settings-for-resource-menu-item",
  forItemsOfKind: clusterPageNavigatorItemKind,
  orderNumber: inNavigator.clusterSettings,
  Component: forNavigator(SettingsRow),
});

/**
 * The kind has to be the one that `AppearanceRow` opens, since nothing else links that row to
 * these items.
 */
export const appearanceMenu = getInjectableBunch({
  kind: getDropDownMenuKindInjectableBunch({
    id: "cluster-appearance-menu-kind",
    kind: appearanceMenuKind,
    description: "Opens from the menu of a cluster, to change its icon.",
  }),
  upload: getDropDownMenuItemInjectableBunch({
    id: "upload-cluster-icon-menu-item",
    kind: appearanceMenuKind,
    orderNumber: 10,
    Component: UploadRow,
  }),
  pickColour: getDropDownMenuItemInjectableBunch({
    id: "pick-cluster-icon-colour-menu-item",
    kind: appearanceMenuKind,
    orderNumber: 20,
    Component: ColourRow,
  }),
  reset: getDropDownMenuItemInjectableBunch({
    id: "reset-cluster-icon-menu-item",
    kind: appearanceMenuKind,
    orderNumber: 30,
    Component: ResetRow,
  }),
});
