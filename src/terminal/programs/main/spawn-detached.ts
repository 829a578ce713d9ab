/*
 * Starts a shell command that goes on by itself and tells whether it has started. An error, an
 * exit and a timer compete to settle one promise, and the first of them decides, since later calls
 * of `resolve` change nothing. The request listener at the end hands the same function to whoever
 * asks over the channel.
 */
import { provide } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { environmentVariablesInjectionToken } from "#core/platform/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { clearAgentSessionEnvVars } from "#core/utilities/shells/environment.ts";
import { spawnInjectionToken } from "#storage/child-processes/contracts.ts";
import {
  type DetachedStart,
  spawnDetachedOnHostChannel,
  spawnDetachedOnHostInjectionToken,
} from "../contracts.ts";

/** What still runs after so many milliseconds has started. */
const longestStart = 1_500;

/** How much of what goes wrong the user is told, in characters. */
const longestReason = 2_048;

export const spawnDetachedOnHostInjectable = provide(spawnDetachedOnHostInjectionToken, (di) => {
  const spawn = di.inject(spawnInjectionToken);
  const variables = di.inject(environmentVariablesInjectionToken);
  const logger = di.inject(prefixedLoggerInjectable, "HOST-SHELL-SPAWN");
  const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);

  return async (command) => {
    const { promise, resolve } = Promise.withResolvers<DetachedStart>();

    const fail = (error: unknown) => {
      logger.error("failed to spawn detached host command", { command, error });
      resolve({ ok: false, reason: formatUnknownError(error) });
    };

    try {
      const program = spawn(command, [], {
        shell: true,
        detached: true,
        stdio: ["ignore", "ignore", "pipe"],
        env: clearAgentSessionEnvVars(variables.get()),
      });
      // One decoder for all chunks: with `stream`, it holds back the bytes of a character that is
      // cut in two until the rest has come.
      const decoder = new TextDecoder();
      let stderr = "";

      program.stderr?.on("data", (chunk) => {
        // Keeps the beginning. Once 2,048 characters are there, later chunks are still read but
        // change nothing.
        stderr = (stderr + decoder.decode(chunk, { stream: true })).slice(0, longestReason);
      });
      program.on("error", fail);
      program.on("exit", (code) => {
        // The code is null if a signal has ended the command, which counts as started, like 0.
        if (!code) {
          resolve({ ok: true });
          return;
        }

        // Code 2 with "boom\n" gives "exit code 2: boom". With nothing written, the filter drops
        // the empty part, so that no colon is left over.
        const reason = [`exit code ${code}`, stderr.trim()].filter(Boolean).join(": ");
        resolve({ ok: false, reason });
      });
      // `sleep 2; exit 2` still runs after 1,500 ms and so counts as started. Its later exit code
      // no longer matters.
      const cancelTimer = setControlledTimeout(() => resolve({ ok: true }), longestStart);
      const start = await promise;
      cancelTimer();
      // From here on, the process of the command doesn't keep the event loop of main alive.
      program.unref();

      if (!start.ok) {
        logger.error("detached host command exited with non-zero code", { command, stderr });
      }

      return start;
    } catch (error) {
      // For a `spawn` that throws instead of emitting an error. `fail` settles the promise, so
      // what is returned next doesn't hang.
      fail(error);

      return promise;
    }
  };
});

export const spawnDetachedOnHostListenerInjectable = getRequestChannelListenerInjectable({
  channel: spawnDetachedOnHostChannel,
  getHandler: (di) => di.inject(spawnDetachedOnHostInjectionToken),
});
