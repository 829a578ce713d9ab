/*
 * Registers the counting and reporting of slow tasks in a window, and brings along what decides
 * whether to count at all: the build, the telemetry setting and the signed-in user. Logger, timers
 * and application lifecycle serve the run itself, for failures, the repeated report, and start and
 * stop.
 */
import { ostrelIdFeature } from "#account/tokens/feature.ts";
import { signedInUserFeature } from "#core/account/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { telemetryRendererFeature } from "#settings/telemetry/page/feature.ts";
import * as monitoring from "./monitoring.ts";

/** Tells the makers how often windows stand still. */
export const performanceMonitoringRendererFeature = getFeature({
  id: "performance-monitoring-renderer-feature",
  register: (di) => registerInjectablesFromModules(di, [monitoring]),
  dependencies: [
    ostrelIdFeature,
    applicationFeature,
    loggerFeature,
    signedInUserFeature,
    telemetryRendererFeature,
    timersFeature,
    varsFeature,
  ],
});
