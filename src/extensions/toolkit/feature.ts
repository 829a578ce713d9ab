/*
 * Registers the toolkit's contracts and npm settings without the server, which the main feature
 * adds on top, so code that needs just these can depend on this feature alone.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import * as contracts from "./contracts.ts";
import * as npmSettings from "./npm-settings.ts";

/** Tells where npm gets what extensions are built with. */
export const extensionToolkitFeature = getFeature({
  id: "extension-toolkit",
  register: (di) => registerInjectablesFromModules(di, [contracts, npmSettings]),
  dependencies: [messagingFeature, varsFeature],
});
