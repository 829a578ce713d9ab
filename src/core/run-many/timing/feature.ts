import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { runManyFeature } from "../feature.ts";
import {
  performanceProfileOfRunnablesInjectable,
  withProfilingForRunManyInjectable,
  withProfilingForRunnableInjectable,
} from "./profiling.ts";
import {
  getCurrentMillisecondsInjectable,
  testUtilRunnableInjectable,
  withTimingInjectable,
} from "./with-timing.ts";

/** Logs how long every moment of the application took, and what took longest in it. */
export const runManyPerformanceLoggingFeature = getFeature({
  id: "run-many-performance-logging",
  register: (di) =>
    di.register(
      getCurrentMillisecondsInjectable,
      withTimingInjectable,
      performanceProfileOfRunnablesInjectable,
      withProfilingForRunManyInjectable,
      withProfilingForRunnableInjectable,
      testUtilRunnableInjectable,
    ),
  dependencies: [runManyFeature, loggerFeature],
});
