/*
 * Gathers the default container, the menu component, the items and the stack of open menus into
 * one feature, together with the features they rely on.
 */
import { useSyncInjectFeature } from "#core/container/components/use-sync-inject.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as defaultContainer from "./default-container.tsx";
import * as dropDownMenu from "./drop-down-menu.tsx";
import * as items from "./items.ts";
import * as menuStack from "./menu-stack.ts";

/** Whoever opens menus depends on it. */
export const dropDownMenuFeature = getFeature({
  id: "drop-down-menu",
  // The component injects the items and the stack as it renders, so they are registered along with
  // it.
  register: (di) =>
    registerInjectablesFromModules(di, [defaultContainer, dropDownMenu, items, menuStack]),
  dependencies: [
    elementComponentFeature,
    errorBoundaryFeature,
    loggerFeature,
    useSyncInjectFeature,
  ],
});
