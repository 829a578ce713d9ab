/*
 * Runs a Node.js script as a process of its own and gives its whole stdout once it has closed, or
 * its exit code, signal and stderr if it failed.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import { text } from "node:stream/consumers";
import { implement } from "#core/shared-functions/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { type ForkError, forkInjectable } from "../contracts.ts";

export const forkImplementation = implement(
  forkInjectable,
  () =>
    async (filePath, args = [], options = {}) => {
      // Silent comes last so that options can't undo it: without it the outputs would go to the
      // parent's, and there would be nothing to read.
      const script = fork(filePath, args, { ...options, silent: true });

      try {
        // The outputs are read while the script runs, since a full pipe would block it and it
        // would never close. An "error" event makes once reject, which leads to the catch.
        const [[code, signal], stdout, stderr] = await Promise.all([
          once(script, "close"),
          script.stdout && text(script.stdout),
          script.stderr && text(script.stderr),
        ]);

        // A script ended by a signal has the code null, so it counts as failed too.
        return code === 0
          ? result.ok(stdout ?? "")
          : result.error({ code, signal, stderr: stderr ?? "" });
      } catch (error) {
        return result.error(error as ForkError);
      }
    },
  { causesSideEffects: true },
);
