/*
 * Connects one web socket to the shell of one tab, passing on keystrokes, sizes and output. A
 * session is created as soon as the socket is there; openShellProcess then either resumes the
 * shell found in runningShells or starts a new one. That shared map, keyed by tab, is what lets a
 * shell outlive its socket. When the socket closes, its code decides whether the shell is killed
 * or left waiting for the next session of the tab.
 */
import { homedir } from "node:os";
import type { WebSocket } from "ws";
import { make } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { type EnvironmentVariables, platformInjectionToken } from "#core/platform/contracts.ts";
import { sendTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import { statInjectable } from "#storage/file-system/contracts.ts";
import {
  getClusterShellBaseEnvInjectionToken,
  writeKubeconfigOfShellInjectionToken,
} from "#terminal/environment/main/contracts.ts";
import { TerminalChannels, type TerminalMessage } from "#terminal/frames/contracts.ts";
import { spawnPtyInjectionToken } from "#terminal/pseudo-terminals/main/contracts.ts";
import {
  createRunningShell,
  type RunningShell,
} from "#terminal/pseudo-terminals/main/running-shell/contracts.ts";
import { closeAfterPauseInjectable, sendFrame } from "./close-after-pause.ts";
import type { EnsuredKubectl } from "./ensure-kubectl.ts";
import { createLastingShellInjectable } from "./lasting-shell.ts";
import { runningShellsInjectable } from "./running-shells.ts";

/** How a browser's page leaves without a word, or loses the connection. Its terminal may come back. */
const closedByAccident: readonly number[] = [1001, 1006];

/** Joins the web socket of a terminal with the shell of its tab. */
export const createShellSessionInjectable = make("create-shell-session", (di) => {
  const shells = di.inject(runningShellsInjectable);
  const closeAfterPause = di.inject(closeAfterPauseInjectable);

  return ({
    websocket,
    clusterId,
    dockTabId,
    getCwd = () => undefined,
    getPathEntries = () => [],
    shellType,
    ensuredKubectl,
  }: {
    readonly websocket: WebSocket;
    readonly clusterId: string;
    readonly dockTabId: string;
    /** Where the shell should start. */
    readonly getCwd?: () => string | undefined;
    /** Further folders for its PATH. */
    readonly getPathEntries?: () => readonly string[];
    readonly shellType: "local" | "pod" | "node";
    readonly ensuredKubectl: EnsuredKubectl;
  }) => {
    const logger = di.inject(prefixedLoggerInjectable, `${shellType.toUpperCase()}-SHELL`);
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const name = `${clusterId}:${dockTabId}`;
    // Whether this session still has a live shell. Once it is false, messages are dropped and
    // closing the socket kills nothing.
    let isRunning = false;
    // Stays undefined while the socket is open. Preparing a shell takes time, and the socket may
    // close before anyone else listens for it.
    let closeCode: number | undefined;

    websocket.once("close", (code) => {
      closeCode = code;
      logger.info(`websocket for ${name} closed with code=${code}`);
    });

    // Terminals tell their size as soon as they show something. The shell of a node starts later than that.
    let size = { width: 80, height: 30 };
    // Replaced by connectToShellProcess once there is a shell. Until then keystrokes are dropped
    // and just the latest size is kept.
    let handleMessage = (frame: TerminalMessage) => {
      if (frame.type === TerminalChannels.RESIZE) {
        size = frame.data;
      }
    };

    websocket.on("message", (data) => {
      const text = data.toString();

      // Covers both parsing and handling, so a malformed frame or a failing write is logged and
      // doesn't throw out of the socket's event.
      try {
        handleMessage(JSON.parse(text));
      } catch {
        // What the user types may be a password.
        logger.error(`failed to handle message for ${name} with ${text.length} characters`);
      }
    });

    const send = (frame: TerminalMessage) => sendFrame(websocket, frame);
    const write = (data: string) => send({ type: TerminalChannels.STDOUT, data });

    const exit = (code = 1000) => {
      if (websocket.readyState === websocket.OPEN) {
        websocket.close(code);
      }
    };

    const connectToShellProcess = (shell: RunningShell) => {
      const { pty } = shell;
      isRunning = true;
      // Output goes to this socket from here on, beginning with what the shell printed while no
      // terminal was connected.
      const reader = shell.read(write);

      const exiting = pty.onExit(({ exitCode }) => {
        logger.info(`shell has exited for ${name} closed with exitcode=${exitCode}`);

        if (!isRunning) {
          return;
        }

        isRunning = false;

        // A failed program leaves its last words on screen for a while: exit code 2 takes this
        // way, while 0 closes the socket at once with code 1000.
        if (exitCode > 0) {
          write("\r\n");
          closeAfterPause(websocket);
        } else {
          exit();
        }
      });

      handleMessage = (frame) => {
        if (!isRunning) {
          logger.debug(`received message from ${name}, but shellProcess isn't running`);
          return;
        }

        switch (frame.type) {
          case TerminalChannels.STDIN:
            shell.write(frame.data);
            break;
          case TerminalChannels.RESIZE:
            pty.resize(frame.data.width, frame.data.height);
            break;
          // The terminal reports how much it has drawn. The reader needs this to let more output
          // through, since it holds a shell back that prints faster than the page can show.
          case TerminalChannels.DRAWN:
            reader.drew(frame.data);
            break;
          case TerminalChannels.PING:
            logger.silly(`${name} ping!`);
            break;
          default:
            logger.warn(`unknown or unhandleable message type for ${name}: ${frame.type}`);
        }
      };

      // Detaches this socket from the shell in any case, as the next session brings its own reader
      // and exit listener. Then the code decides: 1006 on a connected cluster leaves the shell in
      // the map, whereas 1005, or 1006 once the cluster is "disconnected", kills it.
      const handleClose = (code: number) => {
        reader.stop();
        exiting.dispose();
        const mayComeBack = closedByAccident.includes(code) && status.get() !== "disconnected";

        if (!isRunning || mayComeBack) {
          return;
        }

        isRunning = false;
        logger.info(`Killing shell process (pid=${pty.pid}) for ${name}`);

        try {
          pty.kill();
        } catch (error) {
          logger.warn(`failed to kill shell process (pid=${pty.pid}) for ${name}`, error);
        }

        // The tab may have a newer shell by now, whose entry must stay.
        if (shells.get(dockTabId) === shell) {
          shells.delete(dockTabId);
        }
      };

      // If the socket has closed already, its event won't come again, so the handler is run by
      // hand with the remembered code. This happens when a running shell is resumed for a terminal
      // that has just gone.
      if (closeCode === undefined) {
        websocket.once("close", handleClose);
      } else {
        handleClose(closeCode);
      }

      // Resuming counts as opening too. Senders may be promises, and nothing waits for them, so
      // telemetry can't delay the shell.
      for (const sendEvent of di.injectMany(sendTelemetryEventInjectionToken)) {
        void Promise.resolve(sendEvent).then((sendNow) =>
          sendNow({ name: shellType, action: "open", userInteraction: true }),
        );
      }
    };

    /** Tells whether the tab's shell runs already. */
    const resumeShellProcess = (): boolean => {
      const shell = shells.get(dockTabId);

      if (!shell) {
        return false;
      }

      logger.info(`PTY for ${name} is resumed with PID=${shell.pty.pid}`);
      // Tells the page that it is back in an old shell. It is sent before connecting, so it
      // arrives ahead of the missed output.
      send({ type: TerminalChannels.CONNECTED });
      connectToShellProcess(shell);

      return true;
    };

    // Takes the first candidate that exists and is a folder. On Linux without a getCwd result,
    // these are HOME, the home folder Node reports, then "/home"; empty and undefined ones are
    // skipped, and "." is the last resort.
    const findFolder = async (environment: EnvironmentVariables) => {
      const platform = di.inject(platformInjectionToken);
      const usual = {
        win32: [environment.USERPROFILE, homedir(), "C:\\"],
        darwin: [environment.HOME, homedir(), "/Users"],
        linux: [environment.HOME, homedir(), "/home"],
      }[platform];

      for (const folder of [getCwd(), ...usual]) {
        const stats = folder ? await di.inject(statInjectable)(folder) : undefined;

        if (folder && stats?.isOk && stats.value.kind === "directory") {
          return folder;
        }
      }

      return ".";
    };

    return {
      /** Starts a program, unless the tab's shell runs already or the user has closed the tab meanwhile. */
      openShellProcess: async (
        file: string,
        args: readonly string[],
        environment: EnvironmentVariables,
        {
          disposeWithProcess,
        }: {
          /** Called once the program has ended, or if it is not needed. */
          readonly disposeWithProcess?: Disposer;
        } = {},
      ) => {
        const [cwd, spawn] = await Promise.all([
          findFolder(environment),
          di.inject(spawnPtyInjectionToken),
        ]);

        // Checked after the waiting above, as either may have changed meanwhile. From here until
        // the shell is in the map nothing is awaited, so two calls for one tab can't both start a
        // program. Resuming goes first: if the user closed the tab with code 1005,
        // connectToShellProcess still finds the running shell and kills it, which checking
        // closeCode first would skip.
        if (resumeShellProcess() || closeCode !== undefined) {
          await disposeWithProcess?.();
          return;
        }

        const start = (cols: number, rows: number) =>
          spawn(file, args, { cwd, env: environment, cols, rows, name: "xterm-256color" });
        // A local shell starts at once with the latest known size. Others get the start function
        // itself, together with the size and arguments, so that the lasting shell decides when to
        // call it.
        const pty =
          shellType === "local"
            ? start(size.width, size.height)
            : di.inject(createLastingShellInjectable, clusterId)(start, size, args);
        const shell = createRunningShell(pty);
        shells.set(dockTabId, shell);
        // Separate from the exit listener of a connection, which goes with its socket. This one
        // stays for the life of the program, so a shell that ends while no terminal is connected
        // is still forgotten and cleaned up after.
        pty.onExit(() => {
          if (shells.get(dockTabId) === shell) {
            shells.delete(dockTabId);
          }

          void disposeWithProcess?.();
        });
        logger.info(`PTY for ${name} is started with PID=${pty.pid}`);
        connectToShellProcess(shell);
      },

      resumeShellProcess,

      // Asks for a kubeconfig on each call, unlike the base environment below.
      getNonCachedShellEnv: async () => ({
        KUBECONFIG: await di.inject(writeKubeconfigOfShellInjectionToken, clusterId)(),
      }),

      // The folder of init scripts comes ahead of the further folders.
      getCachedShellEnv: () =>
        di.inject(
          getClusterShellBaseEnvInjectionToken,
          clusterId,
        )([ensuredKubectl.directoryForInitScripts, ...getPathEntries()]),

      send,
      write,
      exit,
    };
  };
});
