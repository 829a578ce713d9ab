/*
 * Registers the platform's addresses and the path of the account's store files as one feature.
 * Both modules are handed over whole, so a new injectable exported from either needs no line here,
 * but what it injects may need another dependency below.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import * as platformConfig from "./platform-config.ts";
import * as storePath from "./store-path.ts";

/** Tells where the platform is. */
export const ostrelPlatformConfigFeature = getFeature({
  id: "ostrel-platform-config",
  register: (di) => registerInjectablesFromModules(di, [platformConfig, storePath]),
  dependencies: [appPathsFeature, applicationFeature, environmentVariablesFeature, utilityFeature],
});
