/*
 * Offers command lines and kubectl in the forms that callers use, on top of `cliExecute` and a
 * shared function that runs in main. Failures arrive as results: the template form hands them on,
 * while the other two throw an error with the message.
 */
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { isWindowsInjectionToken } from "#core/platform/contracts.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { shellQuoteByFamily } from "#core/utilities/shells/shell-quoting.ts";
import { fillTemplateOnce } from "#core/utilities/texts/template.ts";
import { noop } from "#core/utilities/values/defined.ts";
import {
  cliExecuteInjectionToken,
  executeCliCommandInjectionToken,
  runCliCommandInjectionToken,
  runKubectlInjectionToken,
} from "./contracts.ts";

export const runCliCommandInjectable = provide(
  runCliCommandInjectionToken,
  (di) => async (command, options) => {
    const outcome = await di.inject(cliExecuteInjectionToken)(command, options);

    if (!outcome.isOk) {
      // Only the message is kept. Callers that need the exit code or the output use `cliExecute`.
      throw new Error(outcome.error.message);
    }

    return outcome.value;
  },
);

export const executeCliCommandInjectable = getInjectable2({
  id: "execute-cli-command",
  injectionToken: executeCliCommandInjectionToken,
  consumptions: [cliExecuteInjectionToken, isWindowsInjectionToken],
  instantiate: (di) => {
    const getCliExecute = di.inject(cliExecuteInjectionToken);
    const isWindows = di.inject(isWindowsInjectionToken);

    return ({ commandTemplate }) =>
      async (values = {}) => {
        const quote = shellQuoteByFamily[isWindows() ? "cmd" : "posix"];
        // A tag without a value of its own gets undefined, which makes the call reject before
        // anything runs. Values are quoted for the shell at hand and filled in one pass, so a
        // value "{b}" stays plain text.
        const command = fillTemplateOnce(commandTemplate, (tag) =>
          Object.hasOwn(values, tag) ? quote(String(values[tag])) : undefined,
        );

        return getCliExecute()(command);
      };
  },
});

/** Runs kubectl in main, which ends it with the signal. */
export const runKubectlInMainInjectable =
  getSharedFunction<
    (request: {
      readonly clusterId: string;
      readonly args: readonly string[];
      readonly input: string | undefined;
      readonly signal: AbortSignal | undefined;
    }) => Promise<Result<string, { readonly message: string }>>
  >("run-kubectl-in-main");

export const runKubectlInjectable = getInjectable2({
  id: "run-kubectl",
  injectionToken: runKubectlInjectionToken,
  instantiate: (di) => {
    const runInMain = di.inject(runKubectlInMainInjectable)();

    return (clusterId) =>
      async (args, { signal, input } = {}) => {
        // A signal that was aborted earlier fires no further event, so it is checked before main
        // is asked.
        signal?.throwIfAborted();

        // Who aborts does not wait for kubectl to end.
        const { promise: abort, reject } = Promise.withResolvers<never>();
        const stopListening = signal ? onAbort(signal, () => reject(signal.reason)) : noop;

        try {
          // An abort rejects here at once with the caller's reason. Main gets the same signal, and
          // its late outcome is ignored.
          const outcome = await Promise.race([
            runInMain({ clusterId, args, input, signal }),
            abort,
          ]);

          if (!outcome.isOk) {
            throw new Error(outcome.error.message);
          }

          return outcome.value;
        } finally {
          // One signal may serve many runs, and without this each would leave a listener on it.
          stopListening();
        }
      };
  },
});
