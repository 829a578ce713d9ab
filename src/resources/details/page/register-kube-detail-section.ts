/*
 * Builds the three nested items that make up a titled section of the details: a group at the root,
 * a tab with the label in it, and the caller's component in the tab. They find each other by ids
 * derived from the given one.
 */
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import {
  currentObjectIsOfKindInjectionToken,
  type DetailsProps,
  getKubeObjectDetailItemInjectable,
  getSectionGroupKubeObjectDetailItemInjectable,
  type KindOfVersion,
  rootOfDetailItems,
} from "#resources/details/items/contracts.ts";
import { TabChildren } from "./item-tree.tsx";

/** Makes a section with a title in the details of some kinds. The caller registers it. */
export const registerKubeDetailSection = ({
  id,
  label,
  orderNumber,
  kinds,
  Component,
}: {
  readonly id: string;
  readonly label: string;
  readonly orderNumber: number;
  readonly kinds: readonly KindOfVersion[];
  /**
   * Props of "never" fit a component written for any one type of object. Which objects it really
   * gets is decided by the kinds.
   */
  readonly Component: ComponentType<DetailsProps<never>>;
}) => {
  const isEnabled = (di: Di, { tabId }: { readonly tabId: string }) =>
    di.inject(currentObjectIsOfKindInjectionToken, { kinds, tabId });

  // For the id "x", the tab names "x-group" as its parent and the content names "x-tab", so the
  // suffixes must change together. The caller's order number places the group.
  return getInjectableBunch({
    group: getSectionGroupKubeObjectDetailItemInjectable(`${id}-group`, async (di, tab) => ({
      parentId: rootOfDetailItems,
      orderNumber,
      isEnabled: await isEnabled(di, tab),
    })),
    tab: getKubeObjectDetailItemInjectable(`${id}-tab`, async (di, tab) => ({
      parentId: `${id}-group`,
      orderNumber: 10,
      label,
      Component: TabChildren,
      isEnabled: await isEnabled(di, tab),
    })),
    content: getKubeObjectDetailItemInjectable(`${id}-content`, async (di, tab) => ({
      parentId: `${id}-tab`,
      orderNumber: 10,
      Component,
      isEnabled: await isEnabled(di, tab),
    })),
  });
};
