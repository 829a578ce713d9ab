/*
 * Starts programs in pseudo-terminals at the request of windows and reports their output and exit
 * in messages. A shared map leads from the run id, which the request brings along, to the running
 * terminal; the start handler fills it, and the handlers for writing and killing look it up. An
 * entry goes away when its program exits, however that came about.
 */
import { homedir } from "node:os";
import { make } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import {
  getRequestChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { environmentVariablesInjectionToken } from "#core/platform/contracts.ts";
import {
  findObstacleInjectionToken,
  type PseudoTerminal,
  spawnPtyInjectionToken,
} from "#terminal/pseudo-terminals/main/contracts.ts";
import {
  killPseudoTerminalChannel,
  pseudoTerminalExitChannel,
  pseudoTerminalOutputChannel,
  startInPseudoTerminalChannel,
  writeToPseudoTerminalChannel,
} from "../contracts.ts";

/**
 * One map for the three listeners. Run ids must be unique, since a second start with the same id
 * would replace the entry and leave the first program out of reach.
 */
export const pseudoTerminalRunsInjectable = make(
  "pseudo-terminal-runs",
  () => new Map<string, PseudoTerminal>(),
);

export const startInPseudoTerminalListenerInjectable = getRequestChannelListenerInjectable({
  channel: startInPseudoTerminalChannel,
  getHandler: (di) => {
    const runs = di.inject(pseudoTerminalRunsInjectable);
    const send = di.inject(sendMessageToChannelInjectionToken);
    const logger = di.inject(prefixedLoggerInjectable, "HOST-SHELL-SPAWN");
    const ownVariables = di.inject(environmentVariablesInjectionToken);
    const findObstacle = di.inject(findObstacleInjectionToken);

    // Without a directory or variables of its own, a program gets the user's home directory and
    // the variables of this process, read anew at each request.
    return async ({ runId, command, args, cwd = homedir(), env = ownVariables.get() }) => {
      try {
        const obstacle = await findObstacle({ command, cwd, env });

        if (obstacle) {
          // Thrown to take the same way as a failing spawn: it is logged below, and the window
          // only learns that nothing has started.
          throw new Error(obstacle);
        }

        const spawn = await di.inject(spawnPtyInjectionToken);
        // Nothing breaks the lines of a program that is read by another one.
        const pty = spawn(command, args, { cwd, env, cols: 10_000, rows: 24, name: "xterm" });
        runs.set(runId, pty);
        pty.onData((text) => send(pseudoTerminalOutputChannel, { runId, text }));
        // A program ended by signal 9 is reported as 128 + 9 = 137. Without a signal, or with
        // signal 0, its own exit code goes out.
        pty.onExit(({ exitCode, signal }) => {
          runs.delete(runId);
          // One that was killed has not done its work. Shells count it the same way.
          send(pseudoTerminalExitChannel, {
            runId,
            exitCode: signal ? 128 + signal : exitCode,
          });
        });

        return { started: true };
      } catch (error) {
        logger.error(`failed to start "${command}" in a pseudo-terminal`, { error });

        return { started: false };
      }
    };
  },
});

export const writeToPseudoTerminalListenerInjectable = getRequestChannelListenerInjectable({
  channel: writeToPseudoTerminalChannel,
  getHandler: (di) => {
    const runs = di.inject(pseudoTerminalRunsInjectable);

    // Text for a run that has ended, or never started, is dropped without an error.
    return ({ runId, text }) => runs.get(runId)?.write(text);
  },
});

export const killPseudoTerminalListenerInjectable = getRequestChannelListenerInjectable({
  channel: killPseudoTerminalChannel,
  getHandler: (di) => {
    const runs = di.inject(pseudoTerminalRunsInjectable);

    // The entry is left in the map here; `onExit` removes it and sends the exit message once the
    // program has really ended.
    return ({ runId }) => runs.get(runId)?.kill();
  },
});
