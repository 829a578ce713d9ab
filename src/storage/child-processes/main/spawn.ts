/*
 * Starts a program and returns it at once, with a signal that ends its whole tree and not just the
 * program itself.
 */
import { type SpawnOptions as NodeSpawnOptions, spawn } from "node:child_process";
import { implement } from "#core/shared-functions/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { spawnInjectable } from "../contracts.ts";
import { endProgramTree } from "./end-program-tree.ts";

export const spawnImplementation = implement(
  spawnInjectable,
  () =>
    (command, args = [], { signal, ...options } = {}) => {
      const program = spawn(command, args, options as NodeSpawnOptions);

      if (signal) {
        // What onAbort returns stops the listening. It runs on exit, as the process id may belong
        // to another program afterwards.
        program.once(
          "exit",
          onAbort(signal, () => endProgramTree(program.pid)),
        );
      }

      return program;
    },
  { causesSideEffects: true },
);
