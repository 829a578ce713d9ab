import type { ComponentType } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";

/** A thing to start with, which the welcome page offers. */
export type WelcomeItem = {
  readonly id: string;
  readonly Component: ComponentType;
  readonly orderNumber: number;
  readonly isEnabled?: MaybeReactive<boolean>;
};

export const welcomeItemInjectionToken = getInjectionToken2<() => WelcomeItem>({
  id: "welcome-item",
  cardinality: "zero-or-many",
})();

/** The type of the tab, as the main view knows it. */
export const welcomeTabType = "welcome";
