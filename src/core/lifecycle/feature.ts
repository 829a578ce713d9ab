/*
 * Registers what starts and closes an application, along with the logging and run-many features
 * that this relies on. Starting and closing meet in the injectables of `contracts.ts`: the start
 * leaves its promise there, and closing waits for it before it runs its own runnables.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { runManyFeature } from "#core/run-many/feature.ts";
import * as closeApplication from "./close-application.ts";
import * as contracts from "./contracts.ts";
import * as logFailedFeatures from "./log-failed-features.ts";
import * as startAnytime from "./start-anytime.ts";
import * as startApplication from "./start-application.ts";
import * as substitutes from "./substitutes.ts";

/** How a process starts and closes. What main and windows wait for is in `core/processes/`. */
export const applicationFeature = getFeature({
  id: "application",
  register: (di) =>
    registerInjectablesFromModules(di, [
      closeApplication,
      contracts,
      logFailedFeatures,
      startAnytime,
      startApplication,
      substitutes,
    ]),
  dependencies: [loggerFeature, runManyFeature],
});
