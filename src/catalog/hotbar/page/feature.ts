/*
 * Puts the hotbar together as one feature that the application can register. The modules listed
 * here hold the injectables; the state module keeps the pinned items and banks, and the
 * operations, the menu item and the toggle listener work on it. The dependencies bring what those
 * modules inject, such as storage for the state and logging, telemetry and timers for the
 * operations.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { rootLayoutFeature } from "#workspace/window-root/page/feature.ts";
import * as bankSwitch from "./bank-switch.tsx";
import * as bar from "./bar.tsx";
import * as itemMenu from "./item-menu.tsx";
import * as operations from "./operations.ts";
import * as state from "./state.ts";
import * as toggling from "./toggling.ts";

/** The bar of pinned shortcuts at the left edge of the application window. */
export const hotbarFeature = getFeature({
  id: "hotbar",
  // An injectable exported from a module that is missing in this list is not registered by this
  // feature.
  register: (di) =>
    registerInjectablesFromModules(di, [bankSwitch, bar, itemMenu, operations, state, toggling]),
  dependencies: [
    dropDownMenuFeature,
    errorBoundaryFeature,
    loggerFeature,
    persistedStateFeature,
    rootLayoutFeature,
    tellingTelemetryFeature,
    timersFeature,
  ],
});
