/*
 * Bundles the injectables of the slow-runnables module, among them a decorator, into one feature.
 * Its dependencies name the features for running, logging and timers, and it is a feature apart,
 * so run-many can be registered without it.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { runManyFeature } from "../feature.ts";
import {
  millisecondsToBeSlowInjectable,
  slowRunnableLoggingAndTelemetryDecoratorInjectable,
  testUtilRunnableInjectable,
} from "./slow-runnables.ts";

/** Warns of runnables that keep the application waiting. */
export const runManyOfSlowRunnablesFeature = getFeature({
  id: "run-many-of-slow-runnables",
  register: (di) =>
    di.register(
      millisecondsToBeSlowInjectable,
      slowRunnableLoggingAndTelemetryDecoratorInjectable,
      testUtilRunnableInjectable,
    ),
  dependencies: [runManyFeature, loggerFeature, timersFeature],
});
