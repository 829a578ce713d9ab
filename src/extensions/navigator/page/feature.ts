/*
 * Gathers the injectables that the actions, kinds, menu and rows modules export into one feature,
 * which brings the Extensions branch, its rows and its menu items into the container.
 */
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { extensionFilesWindowFeature } from "#extensions/package-files/page/feature.ts";
import { dynamicFeaturesFeature } from "#extensions/runtime/page/feature.ts";
import * as actions from "./actions.ts";
import * as kinds from "./kinds.ts";
import * as menu from "./menu.tsx";
import * as rows from "./rows.tsx";

/** Installed extensions in the navigator, and the ways to others. */
export const extensionsNavigatorFeature = getFeature({
  id: "extensions-navigator",
  // Modules go in as namespace objects, so an injectable has to be exported from one of them to be
  // registered here.
  register: (di) => registerInjectablesFromModules(di, [actions, kinds, menu, rows]),
  dependencies: [
    dynamicFeaturesFeature,
    extensionFilesWindowFeature,
    navigatorFeature,
    tellingTelemetryFeature,
  ],
});
