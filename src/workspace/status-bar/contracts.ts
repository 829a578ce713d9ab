import type { ComponentType } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";

// The thin bar at the bottom of the application window

export type StatusBarItem = {
  readonly Component: ComponentType;
  readonly position: "left" | "right";
  /** Ascending from left to right, on either side. */
  readonly orderNumber?: number;
  readonly isVisible?: MaybeReactive<boolean>;
  readonly isHidden?: MaybeReactive<boolean>;
};

export const statusBarItemInjectionToken = getInjectionToken2<() => StatusBarItem>({
  id: "status-bar-item",
  cardinality: "zero-or-many",
})();
