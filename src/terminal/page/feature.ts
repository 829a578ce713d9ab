import { getFeature } from "#core/container/features/feature.ts";
import { terminalDockTabFeature } from "#terminal/cluster-terminals/page/feature.ts";
import { clusterShellEnvRendererFeature } from "#terminal/environment/page/feature.ts";
import { podLogsFeature } from "#terminal/pod-logs/page/feature.ts";

/** Terminals and logs, in every window. */
export const terminalFeatureForPage = getFeature({
  id: "terminal-for-page",
  register: () => {},
  dependencies: [podLogsFeature, terminalDockTabFeature, clusterShellEnvRendererFeature],
});
