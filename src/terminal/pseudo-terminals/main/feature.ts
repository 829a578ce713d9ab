/*
 * Gives main what it needs for pseudo-terminals: the spawning, the check that names an obstacle
 * beforehand, and the overrides for tests.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { execMainFeature } from "#storage/child-processes/main/feature.ts";
import { shellObstaclesFeature } from "../feature.ts";
import * as findObstacle from "./find-obstacle.ts";
import * as spawnPty from "./spawn-pty.ts";
import * as substitutes from "./substitutes.ts";

export const pseudoTerminalsFeature = getFeature({
  id: "pseudo-terminals",
  // `findObstacle` also brings main's implementation of the shared function that
  // `shellObstaclesFeature` declares.
  register: (di) => registerInjectablesFromModules(di, [findObstacle, spawnPty, substitutes]),
  dependencies: [environmentVariablesMainFeature, execMainFeature, shellObstaclesFeature],
});
