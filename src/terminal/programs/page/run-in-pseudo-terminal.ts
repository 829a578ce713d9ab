/*
 * Runs programs in pseudo-terminals that main holds, and reaches them by messages. A run has a
 * random id, under which its callbacks are in a map that the starting function shares with the
 * listeners for output and exit. It enters the map before main is asked to start it, and leaves as
 * it ends.
 */
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import {
  getChannelRequesterInjectable,
  getMessageChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  killPseudoTerminalChannel,
  pseudoTerminalExitChannel,
  pseudoTerminalOutputChannel,
  runInPseudoTerminalInjectionToken,
  spawnDetachedOnHostChannel,
  spawnDetachedOnHostInjectionToken,
  startInPseudoTerminalChannel,
  writeToPseudoTerminalChannel,
} from "../contracts.ts";

type Run = {
  readonly onOutput: (text: string) => void;
  readonly exited: (exitCode: number | undefined) => void;
};

/** The runs of this window. Main tells all windows of all runs. */
export const pseudoTerminalRunsInjectable = make(
  "pseudo-terminal-runs",
  () => new Map<string, Run>(),
);

export const runInPseudoTerminalInjectable = provide(runInPseudoTerminalInjectionToken, (di) => {
  const runs = di.inject(pseudoTerminalRunsInjectable);
  const request = di.inject(requestFromChannelInjectionToken);
  const getRandomId = di.inject(getRandomIdInjectionToken);

  return (command, args, { cwd, env, onOutput = () => {} } = {}) => {
    const runId = getRandomId();
    const { promise: exited, resolve } = Promise.withResolvers<number | undefined>();

    // Called by the exit message as well as by a failed start. As the run leaves the map, later
    // messages with its id find nothing.
    const end = (exitCode: number | undefined) => {
      runs.delete(runId);
      resolve(exitCode);
    };

    const start = async () => {
      try {
        const { started } = await request(startInPseudoTerminalChannel, {
          runId,
          command,
          args,
          cwd,
          env,
        });

        // An undefined exit code stands for a program that hasn't started, unlike 0 or 3, which a
        // program has given itself.
        if (!started) {
          end(undefined);
        }
      } catch {
        end(undefined);
      }
    };

    // Has to come before the request: output may arrive earlier than the answer to it, and would
    // be lost if the id weren't known yet.
    runs.set(runId, { onOutput, exited: end });
    // Not awaited, and needs no handler for errors, since `start` catches those of the request
    // itself.
    void start();

    // Returned before main has answered, so `write` and `kill` can be called while the program
    // doesn't run yet.
    return {
      write: (text) => void request(writeToPseudoTerminalChannel, { runId, text }),
      kill: () => void request(killPseudoTerminalChannel, { runId }),
      exited,
    };
  };
});

export const passOutputOnInjectable = getMessageChannelListenerInjectable({
  id: "pass-on",
  channel: pseudoTerminalOutputChannel,
  getHandler: (di) => {
    const runs = di.inject(pseudoTerminalRunsInjectable);

    // The id of another window's run isn't in this map, so its output is passed over.
    return ({ runId, text }) => runs.get(runId)?.onOutput(text);
  },
});

export const passExitOnInjectable = getMessageChannelListenerInjectable({
  id: "pass-on",
  channel: pseudoTerminalExitChannel,
  getHandler: (di) => {
    const runs = di.inject(pseudoTerminalRunsInjectable);

    // Here `exited` is the function `end` of the run, not the promise of the same name that the
    // caller gets.
    return ({ runId, exitCode }) => runs.get(runId)?.exited(exitCode);
  },
});

export const spawnDetachedOnHostInjectable = getChannelRequesterInjectable({
  id: "spawn-detached-on-host",
  injectionToken: spawnDetachedOnHostInjectionToken,
  channel: spawnDetachedOnHostChannel,
});
