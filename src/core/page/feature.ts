/*
 * Gathers the core features of a window behind a single one, so that registering it brings in its
 * whole list of dependencies. The list mixes features that main can share, such as the platform
 * facts and environment variables, with ones made for pages. The shared platform features bring no
 * real data along: the single facts read a record that has to be put on its token before the first
 * of them is used. The environment variables do work without a beginning, as they start empty and
 * take in what an update brings later.
 */
import { userInputFeature } from "#core/ai-tool-driving/page/feature.ts";
import { appPathsSetupRendererFeature } from "#core/application-paths/page/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { computedInjectManySettledFeature } from "#core/container/reactive/computed-inject-many-settled.ts";
import { electronRendererFeature } from "#core/desktop-operations/page/feature.ts";
import { rendererUncaughtErrorLoggingFeature } from "#core/failures/page/feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeatureForRenderer } from "#core/log-transports/page/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { messagingFeatureForRenderer } from "#core/messaging/page/feature.ts";
import { networkRendererFeature } from "#core/network-state/page/feature.ts";
import { environmentVariablesFeature, varsFeature } from "#core/platform/feature.ts";
import { applicationElectronRendererFeature } from "#core/processes/page/feature.ts";
import { runManyPerformanceLoggingFeature } from "#core/run-many/timing/feature.ts";
import { runManyOfSlowRunnablesFeature } from "#core/slow-runnables/feature.ts";
import { timeUtilitiesFeature } from "#core/time-utilities/feature.ts";
import { computedIntervalFeature, timersFeature } from "#core/timers/feature.ts";

/** The moments, messages and logs that every window lives by. */
export const coreFeatureForPage = getFeature({
  id: "core-for-page",
  // The feature has no injectables of its own. To add something to every window, put its feature
  // among the dependencies, where features that other containers use can stand as well.
  register: () => {},
  dependencies: [
    varsFeature,
    loggerFeature,
    applicationFeature,
    messagingFeature,
    computedChannelFeature,
    utilityFeature,
    computedIntervalFeature,
    appPathsSetupRendererFeature,
    fetchWindowFeature,
    applicationElectronRendererFeature,
    timersFeature,
    userInputFeature,
    timeUtilitiesFeature,
    withAutoDisposeFeature,
    computedInjectManySettledFeature,
    messagingFeatureForRenderer,
    networkRendererFeature,
    electronRendererFeature,
    runManyPerformanceLoggingFeature,
    loggerFeatureForRenderer,
    runManyOfSlowRunnablesFeature,
    environmentVariablesFeature,
    rendererUncaughtErrorLoggingFeature,
  ],
});
