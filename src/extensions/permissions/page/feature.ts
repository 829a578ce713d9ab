/*
 * Registers the injectables of the permissions module and names the two features they rely on:
 * logging for parts that fail, preferences for the page they appear on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as permissions from "./permissions.tsx";

/** Shows what extensions may do. */
export const extensionPermissionsFeature = getFeature({
  id: "extension-permissions",
  register: (di) => registerInjectablesFromModules(di, [permissions]),
  dependencies: [loggerFeature, preferencesFeature],
});
