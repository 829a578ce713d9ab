/*
 * Registers the status store and the values derived from it, together with their substitutes for
 * tests. Nothing here asks the platform: that is registered by the feature in main, which depends
 * on this one and fills the store that is opened here.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import * as status from "./status.ts";
import * as substitutes from "./substitutes.ts";

/** Lets every process know whether the platform answers. */
export const platformStatusFeature = getFeature({
  id: "platform-status",
  register: (di) => registerInjectablesFromModules(di, [status, substitutes]),
  dependencies: [applicationFeature, loggerFeature, ostrelPlatformConfigFeature, utilityFeature],
});
