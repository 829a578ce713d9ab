import { type SpawnOptions as NodeSpawnOptions, spawn } from "node:child_process";
import { implement } from "#core/shared-functions/contracts.ts";
import { spawnInjectable } from "../contracts.ts";

export const spawnImplementation = implement(
  spawnInjectable,
  () =>
    (command, args = [], options = {}) =>
      spawn(command, args, options as NodeSpawnOptions),
  { causesSideEffects: true },
);
