/*
 * Registers the decorator that watches runnables and the override of its threshold for tests, and
 * names as dependencies the features that run many runnables, log and set timers.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { runManyFeature } from "#core/run-many/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import * as slowRunnables from "./slow-runnables.ts";
import * as substitutes from "./substitutes.ts";

/** Warns of runnables that keep the application waiting. */
export const runManyOfSlowRunnablesFeature = getFeature({
  id: "run-many-of-slow-runnables",
  register: (di) => registerInjectablesFromModules(di, [slowRunnables, substitutes]),
  dependencies: [runManyFeature, loggerFeature, timersFeature],
});
