/*
 * Gathers the core features of the main process under a single feature, so that an application can
 * depend on this one instead of naming each. It adds nothing of its own: what it brings comes
 * wholly from its list of dependencies.
 */
import { appPathsSetupMainFeature } from "#core/application-paths/main/feature.ts";
import { computedChannelFeatureForMain } from "#core/computed-channels/main/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { loggerFeatureForMain } from "#core/log-transports/main/feature.ts";
import { messagingFeatureForMain } from "#core/messaging/main/feature.ts";
import { environmentVariablesMainFeature, varsMainFeature } from "#core/platform/main/feature.ts";
import { runManyPerformanceLoggingFeature } from "#core/run-many/timing/feature.ts";
import { runManyOfSlowRunnablesFeature } from "#core/slow-runnables/feature.ts";

/** The moments, messages and logs that the main process lives by. */
export const coreFeatureForMain = getFeature({
  id: "core-for-main",
  // There are no injectables to register here. Another core feature for main belongs in the
  // dependencies below, not in this function.
  register: () => {},
  dependencies: [
    varsMainFeature,
    appPathsSetupMainFeature,
    fetchMainFeature,
    messagingFeatureForMain,
    computedChannelFeatureForMain,
    electronMainFeature,
    runManyPerformanceLoggingFeature,
    loggerFeatureForMain,
    runManyOfSlowRunnablesFeature,
    environmentVariablesMainFeature,
  ],
});
