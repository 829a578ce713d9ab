/*
 * Defines how other code deals with clusters in the hotbar: the kind of their items, tokens to
 * pin, unpin and look them up, and a helper that adds rows to their menu. The menu is shared by
 * all kinds of hotbar items, so the helper first finds out whether an item stands for a cluster,
 * and gives its row just for those.
 */
import type { ComponentType } from "react";
import {
  getHotbarItemKind,
  hotbarItemMenuKind,
  hotbarItemMenuOrderNumbers,
} from "#catalog/hotbar/contracts.ts";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import type { Di2 } from "#core/container/di.ts";
import { type AnyToken, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import { getDropDownMenuItemsInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";

// Clusters in the hotbar

export const clusterHotbarItemKind = getHotbarItemKind<{ readonly clusterId: string }>()("cluster");

/** Which cluster an item of the hotbar stands for. */
export const getClusterDataForHotbarItemInjectionToken = getServiceInjectionToken<
  Promise<(itemId: string) => { readonly clusterId: string } | undefined>
>("get-cluster-data-for-hotbar-item");

export const pinClusterToHotbarInjectionToken =
  getServiceInjectionToken<(clusterId: string) => Promise<void>>("pin-cluster-to-hotbar");

export const unpinClusterFromHotbarInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Promise<void>
>("unpin-cluster-from-hotbar");

/**
 * A token that can be rendered like a component, so a view can show the button without importing
 * its implementation.
 */
export const ToggleClusterInHotbarButton = getInjectionTokenComponent2<{
  readonly clusterId: string;
}>({ id: "toggle-cluster-in-hotbar-button" })();

/**
 * These share one scale with the order numbers of the hotbar's own menu, from which connection
 * takes its value. A new row has to fit in among both.
 */
export const clusterHotbarItemMenuOrderNumbers = {
  connection: hotbarItemMenuOrderNumbers.forTheItemsOwnKind,
  clusterSettings: 12,
  removeFromKubeconfig: 35,
  appearance: 110,
} as const;

/** Adds a row to the menu of pinned clusters. */
export const getClusterHotbarItemMenuItemInjectableBunch = ({
  id,
  orderNumber,
  isVisible,
  Component,
  consumptions = [],
}: {
  readonly id: string;
  readonly orderNumber: number;
  /**
   * May answer with a plain or a reactive boolean. If it is left out, the row gets undefined for
   * its visibility.
   */
  readonly isVisible?: (di: Di2<AnyToken>, clusterId: string) => MaybeReactive<boolean>;
  readonly Component: ComponentType<{ readonly clusterId: string }>;
  /**
   * What the row needs beyond the lookup of the cluster, which is added for every row.
   */
  readonly consumptions?: readonly AnyToken[];
}) =>
  getDropDownMenuItemsInjectableBunch({
    id,
    kind: hotbarItemMenuKind,
    consumptions: [
      getClusterDataForHotbarItemInjectionToken,
      ...consumptions,
    ] as readonly AnyToken[],
    instantiate: (di) => async (item) => {
      // Items of other kinds open the same menu. An empty list adds no row to theirs.
      if (item.kind !== clusterHotbarItemKind) {
        return [];
      }

      const getClusterData = await di.inject(getClusterDataForHotbarItemInjectionToken)();
      // Undefined if no cluster is known for the item, which then gets no row either. Otherwise
      // the found object is passed on whole as the props of Component, so its shape has to match
      // them.
      const cluster = getClusterData(item.id);

      return cluster
        ? {
            id,
            orderNumber,
            isVisible: isVisible?.(di, cluster.clusterId),
            Component,
            componentProps: cluster,
          }
        : [];
    },
  });
