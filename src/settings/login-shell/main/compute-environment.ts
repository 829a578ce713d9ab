/*
 * Asks a login shell for its environment, with a limit on the time it may take. The shell starts
 * from the environment of this process, and the answer of readShellEnvironment is handed on as it
 * is, failures included.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { type EnvironmentVariables, isWindowsInjectionToken } from "#core/platform/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { setTimeoutFor } from "#core/utilities/events/abort.ts";
import { result } from "#core/utilities/results/result.ts";
import { clearAgentSessionEnvVars } from "#core/utilities/shells/environment.ts";
import { computeShellEnvironmentInjectable } from "../contracts.ts";
import { readShellEnvironment } from "./read-shell-environment.ts";

/** Some profiles load much. */
const longestLogin = 15_000;

export const computeShellEnvironment = getInjectable({
  id: "compute-shell-environment",
  injectionToken: computeShellEnvironmentInjectable,
  causesSideEffects: true,
  instantiate: (di) => {
    const isWindows = di.inject(isWindowsInjectionToken);
    const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);
    const logInfo = di.inject(logInfoInjectionToken);

    return async (shellPath: string) => {
      // Success without a value: callers have to tell this from an environment, and it is no
      // failure to report.
      if (isWindows) {
        return result.ok(undefined);
      }

      logInfo(`[UNIX-SHELL-ENV]: running against ${shellPath}`);
      // The signal of this controller is what ends a reading that takes longer than the limit.
      const reading = setTimeoutFor({ setControlledTimeout })(new AbortController(), longestLogin);
      // The variables of an agent session are cleared first, so the shell does not inherit them
      // and hand them back.
      const environment = clearAgentSessionEnvVars(process.env) as EnvironmentVariables;
      const answer = await readShellEnvironment(shellPath, environment, reading.signal);
      // The answer has been awaited by now, so this abort cannot change it.
      reading.abort();

      return answer;
    };
  },
});
