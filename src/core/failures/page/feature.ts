import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import * as stateChangeLog from "./state-change-log.ts";
import * as uncaughtErrors from "./uncaught-errors.ts";

/** Keeps an eye on what goes wrong in a window. To be registered after all other features. */
export const rendererUncaughtErrorLoggingFeature = getFeature({
  id: "renderer-uncaught-error-logging",
  register: (di) => registerInjectablesFromModules(di, [uncaughtErrors, stateChangeLog]),
  dependencies: [applicationFeature, loggerFeature, utilityFeature, environmentVariablesFeature],
});
