/*
 * Bundles the terminal and log features of a window under one id, with nothing registered by
 * itself. Log sharing depends on pod logs as well, but pod logs are listed in their own right, so
 * they stay if sharing is taken out. A feature that is not reachable from this list is not brought
 * in here.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { terminalDockTabFeature } from "#terminal/cluster-terminals/page/feature.ts";
import { clusterShellEnvRendererFeature } from "#terminal/environment/page/feature.ts";
import { terminalFontsFeature } from "#terminal/fonts/page/feature.ts";
import { logSharingFeature } from "#terminal/log-sharing/page/feature.ts";
import { terminalForMainViewTabFeature } from "#terminal/main-view-terminals/page/feature.ts";
import { podLogsFeature } from "#terminal/pod-logs/page/feature.ts";
import { terminalPreferencesFeature } from "#terminal/preferences/page/feature.ts";
import { hostShellSpawnRendererFeature } from "#terminal/programs/page/feature.ts";

/** Terminals and logs, in every window. */
export const terminalFeatureForPage = getFeature({
  id: "terminal-for-page",
  register: () => {},
  dependencies: [
    logSharingFeature,
    terminalForMainViewTabFeature,
    hostShellSpawnRendererFeature,
    terminalFontsFeature,
    terminalPreferencesFeature,
    podLogsFeature,
    terminalDockTabFeature,
    clusterShellEnvRendererFeature,
  ],
});
