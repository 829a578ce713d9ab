/*
 * Connects the session handler to the windows and to the end of the application. Messages come in
 * through one listener, wait in a queue and reach the handler, which keeps its running shells in a
 * registry. On quit, the clean-up goes through the same registry, kills what is left and waits for
 * it. Which sessions have had a shell is held apart from that, in persisted state, since it has to
 * outlast the running shells.
 */
import { observable } from "mobx";
import { onQuitOfBackEndInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { type Logger, prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  messageChannelSenderForInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  applicationVersionInjectionToken,
  appNameInjectable,
  environmentVariablesInjectionToken,
} from "#core/platform/contracts.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";
import { clearAgentSessionEnvVars } from "#core/utilities/shells/environment.ts";
import { waitForShellEnvironmentInjectionToken } from "#settings/login-shell/contracts.ts";
import { endProgramTreeInjectionToken } from "#storage/child-processes/main/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  findObstacleInjectionToken,
  spawnPtyInjectionToken,
} from "#terminal/pseudo-terminals/main/contracts.ts";
import {
  type MessageToMain,
  terminalInGeneralToMainChannel,
  terminalInGeneralToRendererChannel,
} from "../channels.ts";
import { createTerminalSessionHandler, type TerminalSession } from "./session-handler.ts";

/**
 * In milliseconds, and for all shells together, as they are ended side by side.
 */
const longestEnd = 2_000;
const loggerPrefix = "TERMINAL-IN-GENERAL";

/**
 * The listener and the clean-up on quit have to share this one map, or the latter wouldn't find
 * the shells to kill.
 */
export const terminalSessionRegistryInjectable = make(
  "terminal-in-general-session-registry",
  () => new Map<string, TerminalSession>(),
);

/**
 * Decides whether a shell starts with its startupArgs or its resumeArgs, also after a restart. The
 * handler adds an id when a shell starts and removes it when the session is closed.
 */
export const initializedTerminalSessionsInjectable = make(
  "terminal-in-general-initialized-sessions",
  (di) =>
    di.inject(getPersistedInjectionToken)(
      ["terminal-in-general", "initialized-sessions"],
      observable.set<string>([], { deep: false }),
    ),
);

export const buildShellEnvInjectable = make("build-shell-env", (di) => {
  const variables = di.inject(environmentVariablesInjectionToken);

  // Reads the variables at each call, so a shell gets them as they are when it starts. PTYPID is
  // the id of this process, not of the shell.
  return () => {
    // Takes DEBUG out, as a value meant for the application would otherwise reach the programs in
    // the shell.
    const { DEBUG: _, ...environment } = clearAgentSessionEnvVars(variables.get());

    return {
      ...environment,
      TERM_PROGRAM: di.inject(appNameInjectable),
      TERM_PROGRAM_VERSION: di.inject(applicationVersionInjectionToken),
      PTYPID: String(process.pid),
    };
  };
});

/** The listener to windows. What they ask before a shell would have the user's environment waits for that. */
export const terminalInGeneralMessageListenerInjectable = getMessageChannelListenerInjectable({
  id: "terminal-in-general-message-listener",
  channel: terminalInGeneralToMainChannel,
  getHandler: async (di) => {
    await di.inject(waitForShellEnvironmentInjectionToken)();

    const logger = di.inject(prefixedLoggerInjectable, loggerPrefix);
    const handle = createTerminalSessionHandler({
      spawnPty: await di.inject(spawnPtyInjectionToken),
      endProgramTree: di.inject(endProgramTreeInjectionToken),
      findObstacle: di.inject(findObstacleInjectionToken),
      sessions: di.inject(terminalSessionRegistryInjectable),
      buildEnv: di.inject(buildShellEnvInjectable),
      initializedSessions: await di.inject(initializedTerminalSessionsInjectable).promise(),
      sendToRenderer: di.inject(messageChannelSenderForInjectionToken)(
        terminalInGeneralToRendererChannel,
      ),
      logger,
    });
    let handled: Promise<void> = Promise.resolve();

    // One after the other, since a shell takes a moment to start.
    return (message: MessageToMain) => {
      // Each message has its own catch, so one that fails is logged and the next still runs.
      // Without the queue, text typed right after an "open" would find no session yet and be
      // dropped.
      handled = handled
        .then(() => handle(message))
        .catch((error) => logger.error(`"${message.type}" failed for ${message.tabId}`, error));
    };
  },
});

/** Kills the shells that are left, and waits for their end, but not for ever. */
export const cleanUpTerminalSessions =
  ({
    sessions,
    timeoutMs,
    logger,
  }: {
    readonly sessions: Map<string, TerminalSession>;
    readonly timeoutMs: number;
    readonly logger: Logger;
  }) =>
  async (): Promise<void> => {
    if (sessions.size === 0) {
      return;
    }

    logger.info(`Killing ${sessions.size} remaining terminal session(s) before quit`);

    // Three shells that don't react take 2000 ms in all, not 6000.
    await Promise.all(
      Array.from(sessions, async ([tabId, { pty, kill }]) => {
        const { promise: exited, resolve } = Promise.withResolvers<void>();
        // Listens before the kill, so that a quick exit isn't missed.
        pty.onExit(() => resolve());

        try {
          kill();
        } catch (error) {
          logger.warn(`Failed to kill terminal PTY for tabId=${tabId} on quit`, error);
          // Gives up on this shell alone; the others are still waited for.
          return;
        }

        if (!(await waitAtMost(timeoutMs, exited))) {
          logger.warn(`Terminal PTY for tabId=${tabId} did not exit within ${timeoutMs}ms on quit`);
        }
      }),
    );
    // Drops also the shells that didn't end in time.
    sessions.clear();
  };

export const cleanUpTerminalSessionsOnQuitInjectable = getInjectable({
  id: "clean-up-terminal-sessions-on-quit",
  injectionToken: onQuitOfBackEndInjectionToken,
  instantiate: (di) => ({
    run: cleanUpTerminalSessions({
      sessions: di.inject(terminalSessionRegistryInjectable),
      timeoutMs: longestEnd,
      logger: di.inject(prefixedLoggerInjectable, loggerPrefix),
    }),
  }),
});
