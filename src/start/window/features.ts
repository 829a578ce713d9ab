import { applicationInformationFeature } from "#core/application/information/feature.ts";
import { applicationElectronRendererFeature } from "#core/application/window/feature.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { fetchWindowFeature } from "#core/fetch/window/feature.ts";
import { loggerFeatureForRenderer } from "#core/logging/window/feature.ts";
import { environmentVariablesFeature, varsFeature } from "#core/platform/feature.ts";
import { runManyOfSlowRunnablesFeature } from "#core/run-many/slow-runnables/feature.ts";
import { runManyPerformanceLoggingFeature } from "#core/run-many/timing/feature.ts";
import { rendererUncaughtErrorLoggingFeature } from "#core/uncaught-errors/window/feature.ts";
import { computedChannelFeature } from "#shell/computed-channels/feature.ts";
import { electronRendererFeature } from "#shell/desktop-shell/window/feature.ts";
import { messagingFeatureForRenderer } from "#shell/messaging/window/feature.ts";
import { networkRendererFeature } from "#shell/network-state/window/feature.ts";
import { windowZoomFeature } from "#shell/windows/window/feature.ts";
import { fsWindowFeature } from "#storage/file-system/window/feature.ts";

/** What every window is made of, in the order of registration. Dependencies come first by themselves. */
export const windowFeatures: readonly Feature[] = [
  varsFeature,
  applicationInformationFeature,
  applicationElectronRendererFeature,
  fsWindowFeature,
  fetchWindowFeature,
  computedChannelFeature,
  messagingFeatureForRenderer,
  networkRendererFeature,
  electronRendererFeature,
  windowZoomFeature,
  runManyPerformanceLoggingFeature,
  loggerFeatureForRenderer,
  runManyOfSlowRunnablesFeature,
  environmentVariablesFeature,
  rendererUncaughtErrorLoggingFeature,
];
