import { computed } from "mobx";
import { useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useTracked } from "#core/utilities/page/use-tracked.ts";
import {
  ancestorOfNavigatorPlaceInjectionToken,
  drillDownToNavigatorPlaceInjectionToken,
  itemOfNavigatorPlaceInjectionToken,
  type NavigatorItem,
  navigatorPlaceIsOpenReactiveInjectionToken,
  revealNavigatorPlaceInjectionToken,
} from "../contracts.ts";

// For the components of items, which know their kind and ids

/** Draws a component again when what it reads of a place changes. */
const useOfPlace = <Value>(read: () => Value, kind: string, ids: readonly string[]): Value =>
  useTracked(useMemo(() => computed(read), [kind, ...ids]));

/** `const note = useItem(kind, ...ids)` */
export const useItem = (kind: string, ...ids: readonly string[]): NavigatorItem | undefined => {
  const getItem = useInject(itemOfNavigatorPlaceInjectionToken);

  return useOfPlace(() => getItem({ kind, ids }), kind, ids);
};

export const useItemIsOpen = (kind: string, ...ids: readonly string[]): boolean => {
  const isOpen = useInject(navigatorPlaceIsOpenReactiveInjectionToken);

  return useOfPlace(() => isOpen({ kind, ids }).get(), kind, ids);
};

/** The item of another kind above an item: `useItemAncestor("cluster", kind, ...ids)` */
export const useItemAncestor = (
  ancestorKind: string,
  kind: string,
  ...ids: readonly string[]
): NavigatorItem | undefined => {
  const getAncestor = useInject(ancestorOfNavigatorPlaceInjectionToken);

  return useOfPlace(() => getAncestor({ kind, ids }, ancestorKind), kind, [ancestorKind, ...ids]);
};

/** Gives what makes the item all that the navigator shows. */
export const useItemDrillDown = (
  kind: string,
  ...ids: readonly string[]
): (() => Promise<void>) => {
  const drillDown = useInject(drillDownToNavigatorPlaceInjectionToken);

  return () => drillDown({ kind, ids });
};

/** Gives what takes the user to the item. */
export const useItemNavigate = (kind: string, ...ids: readonly string[]): (() => Promise<void>) => {
  const reveal = useInject(revealNavigatorPlaceInjectionToken);

  return () => reveal({ kind, ids });
};
