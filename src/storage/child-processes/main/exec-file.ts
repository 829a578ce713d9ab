/*
 * Runs one program file without a shell, feeds it optional input and resolves with its stdout or
 * with an error that carries both outputs. The callback of execFile settles the promise, and an
 * abort ends the program's whole tree through its process id. What is thrown before the program
 * starts ends up as the same kind of failure, with empty outputs.
 */
import { execFile } from "node:child_process";
import { getInjectable } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { type ExecFileError, execFileInjectable } from "../contracts.ts";
import { endProgramTree } from "./end-program-tree.ts";

/** In bytes, for each of the two outputs. */
export const largestOutput = 32 * 1024 * 1024;

export const internalExecFileInjectable = getInjectable({
  id: "internal-exec-file",
  causesSideEffects: true,
  instantiate: () => execFile,
});

export const execFileImplementation = implement(execFileInjectable, (di) => {
  const startFile = di.inject(internalExecFileInjectable);
  const logWarning = di.inject(logWarningInjectionToken);

  // Adds the outputs to the very error it gets, so its message, stack and code stay.
  const toFailure = (error: object, stdout: string, stderr: string) =>
    result.error(Object.assign(error, { stdout, stderr }) as ExecFileError);

  return ({ filePath, args = [], options: { signal, ...options } = {}, input }) =>
    new Promise<Result<string, ExecFileError>>((resolve) => {
      const program = startFile(
        filePath,
        args,
        { encoding: "utf8", maxBuffer: largestOutput, ...options },
        (error, stdout, stderr) => {
          // There is nothing to stop if no signal was given.
          stopListening?.();

          if (error) {
            // The signal is kept from execFile, so its error wouldn't speak of an abort. The name
            // is set here for callers that tell aborts from other failures by it.
            const name = signal?.aborted ? "AbortError" : error.name;
            resolve(toFailure(Object.assign(error, { name }), stdout, stderr));
            return;
          }

          // Unlike for command lines, stderr doesn't turn exit code 0 into a failure here. It is
          // only logged.
          if (stderr) {
            logWarning(`Command "${filePath}" exited successfully but wrote to stderr: ${stderr}`);
          }

          resolve(result.ok(stdout));
        },
      );

      // Node.js would end it alone, and only if it wants to.
      const stopListening = signal && onAbort(signal, () => endProgramTree(program.pid));

      // A program may end before it has read all. How it ended is told above.
      program.stdin?.on("error", noop);
      // Also ends stdin when there is no input, so a program that reads until the end doesn't wait
      // forever.
      program.stdin?.end(input);
    }).catch((error) => toFailure(error, "", ""));
});
