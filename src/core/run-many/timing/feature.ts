import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { runManyFeature } from "../feature.ts";
import * as profiling from "./profiling.ts";
import * as substitutes from "./substitutes.ts";
import * as withTiming from "./with-timing.ts";

/** Logs how long every moment of the application took, and what took longest in it. */
export const runManyPerformanceLoggingFeature = getFeature({
  id: "run-many-performance-logging",
  register: (di) => registerInjectablesFromModules(di, [profiling, substitutes, withTiming]),
  dependencies: [runManyFeature, loggerFeature],
});
