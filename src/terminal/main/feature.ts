import { getFeature } from "#core/container/features/feature.ts";
import { shellSessionsMainFeature } from "#terminal/cluster-terminals/main/feature.ts";
import { clusterShellEnvMainFeature } from "#terminal/environment/main/feature.ts";

/** Terminals and logs, in the main process. */
export const terminalFeatureForMain = getFeature({
  id: "terminal-for-main",
  register: () => {},
  dependencies: [shellSessionsMainFeature, clusterShellEnvMainFeature],
});
