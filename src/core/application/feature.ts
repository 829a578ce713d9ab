/*
 * Gathers the modules behind a process's start and close into one feature, on which both the main
 * and the window feature depend. The modules are handed over whole, as namespaces, so no
 * injectable is named here. Logging and `runMany`, which the start uses to run its phases, come
 * along as dependencies.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { runManyFeature } from "#core/run-many/feature.ts";
import * as closeApplication from "./close-application.ts";
import * as startAnytime from "./instants/start-anytime.ts";
import * as logFailedFeatures from "./log-failed-features.ts";
import * as startApplication from "./start-application.ts";
import * as startOrTell from "./start-or-tell.ts";
import * as substitutes from "./substitutes.ts";

/** How a process starts and closes. Each side adds what it waits for: see `main/` and `page/`. */
export const applicationFeature = getFeature({
  id: "application",
  register: (di) =>
    registerInjectablesFromModules(di, [
      closeApplication,
      logFailedFeatures,
      startAnytime,
      startApplication,
      startOrTell,
      substitutes,
    ]),
  dependencies: [loggerFeature, runManyFeature],
});
