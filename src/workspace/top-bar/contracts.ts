/*
 * Defines what stands in the top bar and how features add to it. Each side has a token that takes
 * any number of items, and the helper picks one of them by `side`.
 */
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

// The bar at the top of the application window

export type TopBarItem = {
  readonly Component: ComponentType;
  /** Ascending from left to right, on either side. */
  readonly orderNumber?: number;
};

export const leftItemInjectionToken = getInjectionToken2<() => TopBarItem>({
  id: "top-bar-left-item",
  cardinality: "zero-or-many",
})();

export const rightItemInjectionToken = getInjectionToken2<() => TopBarItem>({
  id: "top-bar-right-item",
  cardinality: "zero-or-many",
})();

export const getTopBarItemInjectableBunch = ({
  id,
  side,
  ...item
}: TopBarItem & { readonly id: string; readonly side: "left" | "right" }) =>
  getInjectableBunch({
    item: getInjectable({
      id,
      injectionToken: side === "left" ? leftItemInjectionToken : rightItemInjectionToken,
      // Only `Component` and `orderNumber` are left in `item`: `id` and `side` were taken out
      // above, having served for the registration.
      instantiate: () => item,
    }),
  });
