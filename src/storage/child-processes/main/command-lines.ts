/*
 * Runs whole command lines through the system's shell, and kubectl for a given cluster, and hands
 * the output or the failure back as a result. The runner of command lines merges the environment,
 * starts the shell and settles its promise in the callback of exec, while an abort ends the shell
 * with its children. The runner of kubectl leaves the start to an injected function, passes its
 * signal on and picks the most telling text when that function fails.
 */
import { type ExecException, exec } from "node:child_process";
import { getInjectable } from "#core/container/injectable.ts";
import { environmentVariablesInjectionToken } from "#core/platform/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { runKubectlInMainInjectable } from "../command-lines.ts";
import {
  type CliFailure,
  cliExecuteInjectable,
  type ExecFileError,
  execKubectlForClusterInjectionToken,
} from "../contracts.ts";
import { endProgramTree } from "./end-program-tree.ts";
import { largestOutput } from "./exec-file.ts";

export const cliExecuteRawInjectable = getInjectable({
  id: "cli-execute-raw",
  causesSideEffects: true,
  instantiate: () => exec,
});

/**
 * Keeps the fields that tell how the shell ended. The constant type keeps the id a literal, so
 * callers can tell this failure from the one for stderr.
 */
const toFailure = (command: string, { message, cmd, killed, code, signal }: ExecException) =>
  result.error({
    id: "cli-execution-failure",
    message: `Tried to execute CLI-command "${command}", but it failed with "${message}"`,
    payload: { cmd, killed, code, signal },
  } as const);

export const cliExecuteImplementation = implement(cliExecuteInjectable, (di) => {
  const execute = di.inject(cliExecuteRawInjectable);
  const variables = di.inject(environmentVariablesInjectionToken);

  return (command, { signal, ...options } = {}) =>
    new Promise<Result<string, CliFailure>>((resolve) => {
      // The caller's variables win: with MODE=a in the application and MODE=b in the options, the
      // command sees b. The application's variables are asked for at each run.
      const env = { ...variables.get(), ...options.env };

      // The caller may replace the limit, since options come after it. The merged env has to come
      // last, or the caller's few variables would replace the whole environment.
      const shell = execute(
        command,
        { maxBuffer: largestOutput, ...options, env },
        (error, stdout, stderr) => {
          stopListening?.();

          // The order matters: a failed command often writes to stderr too, and then the exit code
          // and signal are worth more. Text on stderr counts as a failure even with exit code 0,
          // so a mere warning fails the command, with stdout kept in the payload.
          if (error) {
            resolve(toFailure(command, error));
          } else if (stderr) {
            resolve(
              result.error({
                id: "cli-execution-failure-for-stderr",
                message: `Tried to execute CLI-command "${command}", but it failed for stderr being populated: "${stderr}"`,
                payload: { stdout, stderr },
              }),
            );
          } else {
            resolve(result.ok(stdout));
          }
        },
      );

      // The system's shell would end alone, without what it runs.
      const stopListening = signal && onAbort(signal, () => endProgramTree(shell.pid));

      // Nobody types there, and a program that reads would wait forever.
      shell.stdin?.end();
    }).catch((error) => toFailure(command, error));
});

/** kubectl's own words where it has said why. "auth can-i" fails with its answer. */
const messageOf = (error: unknown) => {
  // A thrown value that is no object has none of these fields, so its text becomes the message.
  const {
    code,
    stderr = "",
    stdout = "",
    message = String(error),
  } = isObject(error) ? (error as Partial<ExecFileError>) : {};

  // Past the limit the outputs are cut off and don't tell the cause, so the error's own message is
  // used. Otherwise the first text that isn't blank wins: stderr "" and stdout "no\n" give "no".
  return code === "ERR_CHILD_PROCESS_STDIO_MAXBUFFER"
    ? message
    : stderr.trim() || stdout.trim() || message;
};

export const runKubectlImplementation = implement(
  runKubectlInMainInjectable,
  (di) =>
    async ({ clusterId, args, input, signal }) => {
      const execKubectl = await di.inject(execKubectlForClusterInjectionToken, clusterId);

      // The signal may have aborted while the function for the cluster was awaited, so this is
      // asked before kubectl starts.
      if (signal?.aborted) {
        return result.error({ message: "The operation was aborted" });
      }

      try {
        const options = { signal, maxBuffer: largestOutput };

        return result.ok(await execKubectl({ args, input, options }));
      } catch (error) {
        return result.error({ message: messageOf(error) });
      }
    },
);
