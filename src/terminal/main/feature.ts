/*
 * Bundles the terminal features of the main process under one id. It registers nothing itself, so
 * what it brings comes through its dependencies, and a new feature for this process is added to
 * that list.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { shellSessionsMainFeature } from "#terminal/cluster-terminals/main/feature.ts";
import { clusterShellEnvMainFeature } from "#terminal/environment/main/feature.ts";
import { terminalInGeneralMainFeature } from "#terminal/general-terminals/main/feature.ts";
import { hostShellSpawnMainFeature } from "#terminal/programs/main/feature.ts";

/** Terminals and logs, in the main process. */
export const terminalFeatureForMain = getFeature({
  id: "terminal-for-main",
  register: () => {},
  dependencies: [
    terminalInGeneralMainFeature,
    hostShellSpawnMainFeature,
    shellSessionsMainFeature,
    clusterShellEnvMainFeature,
  ],
});
