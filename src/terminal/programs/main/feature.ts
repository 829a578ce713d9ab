/*
 * Puts together the main side of running programs: the listeners for pseudo-terminals, the module
 * for detached starts, and the features they depend on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { execMainFeature } from "#storage/child-processes/main/feature.ts";
import { pseudoTerminalsFeature } from "#terminal/pseudo-terminals/main/feature.ts";
import * as pseudoTerminalRuns from "./pseudo-terminal-runs.ts";
import * as spawnDetached from "./spawn-detached.ts";

/** Runs programs of the user's computer for windows. */
export const hostShellSpawnMainFeature = getFeature({
  id: "host-shell-spawn-main",
  // Both modules are registered as a whole, so the map of runs comes along with the listeners that
  // share it.
  register: (di) => registerInjectablesFromModules(di, [pseudoTerminalRuns, spawnDetached]),
  dependencies: [
    environmentVariablesMainFeature,
    execMainFeature,
    loggerFeature,
    messagingFeature,
    pseudoTerminalsFeature,
    timersFeature,
  ],
});
