/*
 * Starts a shell for each session that a page opens, and carries messages between the two. An
 * "open" either reconnects to the session running under that id, or looks for obstacles, spawns a
 * pseudo terminal and enters it in the shared map. That map decides whose output counts: a
 * session's output is sent only while it is the one registered under its id. Callers have to pass
 * messages one after the other, since opening waits before the session is registered.
 */
import { homedir } from "node:os";
import { runInAction } from "mobx";
import type { Logger } from "#core/logging/contracts.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { TerminalChannels, type TerminalMessage } from "#terminal/frames/contracts.ts";
import type {
  FindObstacle,
  PseudoTerminal,
  SpawnPty,
} from "#terminal/pseudo-terminals/main/contracts.ts";
import {
  createRunningShell,
  type ShellReader,
} from "#terminal/pseudo-terminals/main/running-shell/contracts.ts";
import type { MessageToMain, MessageToWindows } from "../channels.ts";

/** How long programs have to draw for another size, in milliseconds. */
const pauseInRepaint = 100;

/** How long a page has to leave a session to another one, in milliseconds. */
const longestLeaving = 1_000;

/** What a shell ends with that finds no such program. */
const notFound = 127;

export type TerminalSession = {
  readonly pty: PseudoTerminal;
  /** Ends the shell, and all that runs in it where that is to end as well. */
  readonly kill: () => void;
  /** Has the page that asks get the output, once the page that has it has left. */
  readonly connect: () => void;
  /**
   * Stops the output to the page, but not the shell. The screen is what the page had drawn, and
   * the next page gets it ahead of further output.
   */
  readonly leave: (screen?: string) => void;
  readonly drew: (count: number) => void;
  readonly dispose: Disposer;
};

/**
 * Picks the one kind of message with the given type, so that its own fields are known.
 */
type Message<Type extends MessageToMain["type"]> = Extract<MessageToMain, { readonly type: Type }>;

/** Runs the shells of sessions, as windows ask for them. */
export const createTerminalSessionHandler = ({
  spawnPty,
  endProgramTree,
  findObstacle,
  sessions,
  buildEnv,
  initializedSessions,
  sendToRenderer,
  logger,
}: {
  readonly spawnPty: SpawnPty;
  readonly endProgramTree: (processId: number) => void;
  readonly findObstacle: FindObstacle;
  readonly sessions: Map<string, TerminalSession>;
  readonly buildEnv: () => EnvironmentVariables;
  /** The sessions whose shells have started before, in whatever run of the application. */
  readonly initializedSessions: Set<string>;
  readonly sendToRenderer: (message: MessageToWindows) => void;
  readonly logger: Logger;
}) => {
  /** The sessions whose next shell is about to start. */
  const starting = new Set<string>();

  const createSession = (tabId: string, pty: PseudoTerminal, endsAll: boolean): TerminalSession => {
    const shell = createRunningShell(pty);
    // Set while a page gets the output, and undefined before the first connection and after a
    // leave.
    let reader: ShellReader | undefined;
    /** There is one, be it empty, once the shell has been shown. */
    let leftScreen: string | undefined;
    // Runs while one page waits for another to leave.
    let waiting: NodeJS.Timeout | undefined;

    const send = (message: TerminalMessage) => {
      // Another shell may have taken the place of one that is just ending.
      if (sessions.get(tabId) === session) {
        sendToRenderer({ type: "terminal-message", tabId, message });
      }
    };

    const sendOutput = (data: string) => send({ type: TerminalChannels.STDOUT, data });

    // Runs at the first connection, at a leave that somebody waits for, or when the timer is up.
    // The page gets CONNECTED, then the screen that was left, then the shell's output, in this
    // order.
    const connectNow = () => {
      clearTimeout(waiting);
      waiting = undefined;
      reader?.stop();
      send({ type: TerminalChannels.CONNECTED });

      if (leftScreen !== undefined) {
        sendOutput(leftScreen);
      }

      reader = shell.read(sendOutput);
    };

    const session: TerminalSession = {
      pty,
      kill: () => (endsAll ? endProgramTree(pty.pid) : pty.kill()),
      connect: () => {
        if (reader) {
          // Replaces the screen of an earlier leave, which would be out of date if the timer has
          // to connect.
          leftScreen = "";
          // Keeps a timer that already runs, so asking again doesn't put the connection off.
          waiting ??= setTimeout(connectNow, longestLeaving);
          sendToRenderer({ type: "taken", tabId });
        } else {
          connectNow();
        }
      },
      leave: (screen = "") => {
        reader?.stop();
        reader = undefined;
        leftScreen = screen;

        // Another page has asked already, and needn't wait for the rest of the 1000 ms.
        if (waiting) {
          connectNow();
        }
      },
      drew: (count) => reader?.drew(count),
      dispose: () => {
        // Comes before the kill, so that the last output of the ending shell isn't sent, and the
        // id is free even if the kill throws.
        sessions.delete(tabId);

        try {
          session.kill();
        } catch (error) {
          logger.warn(`failed to kill pty for tabId=${tabId}`, error);
        }
      },
    };

    return session;
  };

  const open = async ({
    tabId,
    cwd,
    cols,
    rows,
    shell,
    startupArgs,
    resumeArgs,
    env,
    endsAll = false,
  }: Message<"open">) => {
    const running = sessions.get(tabId);

    if (running) {
      logger.info(`OPEN received for tabId=${tabId} with existing session — reconnecting.`);
      running.connect();
      return;
    }

    // A blank folder counts as none: "  " is trimmed to "", which leads on to the home directory.
    const folder = cwd?.trim() || homedir() || ".";
    // Variables in the message win over those of the application.
    const environment = { ...buildEnv(), ...env };
    const mode = initializedSessions.has(tabId) ? "resume" : "initial";
    // Marks the time in which the new session isn't in the map yet. A former shell that ends
    // meanwhile finds the mark and keeps its exit to itself.
    starting.add(tabId);
    const obstacle = await findObstacle({ command: shell, cwd: folder, env: environment });
    starting.delete(tabId);

    if (obstacle) {
      logger.error(`no shell could be started for tabId=${tabId}: ${obstacle}`);
      const data = `\x1b[31m${obstacle}\x1b[0m\r\n`;
      sendToRenderer({
        type: "terminal-message",
        tabId,
        message: { type: TerminalChannels.STDOUT, data },
      });
      sendToRenderer({ type: "exit", tabId, exitCode: notFound });
      return;
    }

    // Comes after the check for obstacles, so a start that failed doesn't count, and the next try
    // still gets the startupArgs.
    runInAction(() => initializedSessions.add(tabId));
    logger.info(`spawning shell '${shell}' (cwd=${folder}) for tabId=${tabId} (${mode})`);
    const pty = spawnPty(shell, mode === "resume" ? resumeArgs : startupArgs, {
      cwd: folder,
      env: environment,
      cols,
      rows,
      name: "xterm-256color",
    });
    const session = createSession(tabId, pty, endsAll);
    // Has to precede connect, or send wouldn't find the session in the map and would drop
    // CONNECTED.
    sessions.set(tabId, session);
    pty.onExit(({ exitCode }) => {
      logger.info(`pty exited for tabId=${tabId} with code=${exitCode}`);

      // After a close the map has no entry, so the fallback makes this "no successor" and the exit
      // is reported. If another shell is starting or registered, the entry and the page belong to
      // that one.
      const hasSuccessor = starting.has(tabId) || (sessions.get(tabId) ?? session) !== session;

      if (!hasSuccessor) {
        sessions.delete(tabId);
        sendToRenderer({ type: "exit", tabId, exitCode });
      }
    });
    session.connect();
  };

  const forward = (tabId: string, message: TerminalMessage) => {
    const session = sessions.get(tabId);

    if (!session) {
      logger.debug(`FORWARD received for tabId=${tabId} but no session exists; dropping.`);
      return;
    }

    const { pty } = session;

    switch (message.type) {
      case TerminalChannels.STDIN:
        pty.write(message.data);
        break;
      case TerminalChannels.RESIZE: {
        const { width, height } = message.data;

        if (width !== pty.cols || height !== pty.rows) {
          pty.resize(width, height);
        }

        break;
      }
      case TerminalChannels.DRAWN:
        session.drew(message.data);
        break;
      case TerminalChannels.PING:
        break;
      default:
        logger.warn(`unexpected payload type from renderer for tabId=${tabId}: ${message.type}`);
    }
  };

  const repaint = (tabId: string) => {
    const session = sessions.get(tabId);

    if (!session) {
      return;
    }

    const { pty } = session;
    const { cols, rows } = pty;
    // A change of size has programs draw anew, so 30 rows become 29 and then 30 again. A single
    // row can't shrink, and goes to 2 and back.
    const otherRows = rows > 1 ? rows - 1 : rows + 1;
    pty.resize(cols, otherRows);

    setTimeout(() => {
      // Goes back only if nothing else has happened in the pause: a size that the page has set
      // meanwhile stays, and a new shell under the id isn't touched.
      if (sessions.get(tabId) === session && pty.cols === cols && pty.rows === otherRows) {
        pty.resize(cols, rows);
      }
    }, pauseInRepaint);
  };

  return async (message: MessageToMain): Promise<void> => {
    const { tabId } = message;

    switch (message.type) {
      case "open":
        await open(message);
        break;
      case "forward":
        forward(tabId, message.message);
        break;
      case "close":
        // Done even if no shell runs, so the next open starts with the startupArgs.
        runInAction(() => initializedSessions.delete(tabId));
        sessions.get(tabId)?.dispose();
        break;
      case "leave":
        sessions.get(tabId)?.leave(message.screen);
        break;
      case "user-input":
        sendToRenderer({ type: "user-input", tabId });
        break;
      case "repaint":
        repaint(tabId);
        break;
    }
  };
};
