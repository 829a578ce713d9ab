/*
 * Opens terminal sessions for this window and keeps them alive apart from their views. Opening
 * awaits the startup, joins a transport to an emulator, sets up listeners and then connects; later
 * calls for the same id share the promise. Two maps hold the state: one of promises from the first
 * request on, and an observable one of opened sessions, from which other windows learn how to
 * resume them. A session goes by being destroyed, which ends its shell, or by being left, which
 * hands shell and screen to the next page.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { handOverBeforeUnloadInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { getPathForFileInjectionToken } from "#core/desktop-operations/contracts.ts";
import { messageChannelSenderForInjectionToken } from "#core/messaging/contracts.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { addElementEventListener } from "#core/utilities/page/event-listeners.ts";
import { shellQuoteByFamily } from "#core/utilities/shells/shell-quoting.ts";
import { shellStartupArgsByFamily } from "#core/utilities/shells/shell-startup.ts";
import { detectShellType, shellFamilyOf } from "#core/utilities/shells/shells.ts";
import type { Disposer, MaybePromise } from "#core/utilities/values/types.ts";
import { userShellInjectionToken } from "#settings/login-shell/contracts.ts";
import { shellArgsInjectable } from "#settings/user-preferences/contracts.ts";
import {
  createEmulatorInjectionToken,
  type Emulator,
  terminalScreensInjectionToken,
} from "#terminal/emulator/contracts.ts";
import { TerminalChannels } from "#terminal/frames/contracts.ts";
import { type ShellStart, terminalInGeneralToMainChannel } from "../channels.ts";
import {
  destroyTerminalSessionInjectionToken,
  type TerminalStartup,
  terminalLinkHandlerInjectionToken,
  terminalUserInputListenerInjectionToken,
} from "../contracts.ts";
import { createKeyHandler } from "./keys.ts";
import { createTransportClientInjectable } from "./transport-client.ts";

/** How a startup becomes arguments of the user's shell. */
export const getShellStartInjectable = make("get-shell-start", (di) => {
  const userShell = di.inject(userShellInjectionToken);
  const userArgs = di.inject(shellArgsInjectable);

  return ({
    command,
    resumeCommand,
    workingDirectory,
    environment,
    endsAll,
  }: TerminalStartup): ShellStart => {
    // Shell and user arguments are read at each call, so a restart follows settings that have
    // changed since the first start.
    const shell = userShell.get();
    const getArgs = shellStartupArgsByFamily[shellFamilyOf(detectShellType(shell))];
    // Without a line, or with an empty one, the shell gets the user's arguments alone. A startup
    // with a command but no resume command thus has the command in `startupArgs` and just the
    // user's arguments in `resumeArgs`.
    const toArgs = (line: string | undefined) =>
      line ? getArgs(shell, line, userArgs.get()) : userArgs.get();

    return {
      shell,
      cwd: workingDirectory,
      env: environment,
      endsAll,
      startupArgs: toArgs(command),
      resumeArgs: toArgs(resumeCommand),
    };
  };
});

/** A terminal of this window. It outlives the views that show it. */
export type TerminalSessionOfWindow = {
  readonly emulator: Emulator;
  readonly startup: TerminalStartup;
  /**
   * Turns true when the shell exits, and false again as soon as `restart` connects.
   */
  readonly hasEnded: IComputedValue<boolean>;
  /** Starts a shell once more that has ended. */
  readonly restart: () => void;
  readonly attachTo: (container: HTMLElement) => void;
  readonly detach: () => void;
  /** The next page that opens the session goes on with it. */
  readonly leave: Disposer;
  /**
   * Keeps the emulator and the listeners, unlike `leave`, since the page may stay after all; the
   * transport then opens the shell again after a second.
   */
  readonly leaveBeforeUnload: () => void;
  /** Ends the session for good. */
  readonly destroy: Disposer;
};

type SessionToOpen = {
  readonly sessionId: string;
  readonly getStartup: () => MaybePromise<TerminalStartup>;
  readonly linkHandlerKind?: string | undefined;
};

/** How many of the lines that have left the screen another window gets. */
const linesLeft = 1_000;

export const createSessionInjectable = make("create-terminal-session", (di) => {
  const createTransport = di.inject(createTransportClientInjectable);
  const getShellStart = di.inject(getShellStartInjectable);
  const screens = di.inject(terminalScreensInjectionToken);
  const userShell = di.inject(userShellInjectionToken);
  const getPathForFile = di.inject(getPathForFileInjectionToken);

  return async (
    { sessionId, getStartup, linkHandlerKind }: SessionToOpen,
    onTaken: () => void,
  ): Promise<TerminalSessionOfWindow> => {
    const startup = await getStartup();
    const transport = createTransport(sessionId);
    const hasEnded = observable.box(false);
    let isShown = false;
    // Set once an earlier screen has been replayed, and cleared by the single request it leads to,
    // which waits until the emulator is attached.
    let owesRepaint = false;

    const sendUserInput = () => {
      // The transport becomes ready with the first output or a replayed screen, so keys pressed
      // before that are not announced as user input.
      if (transport.isReady.get()) {
        transport.sendUserInput();
      }
    };

    const emulator = await di.inject(createEmulatorInjectionToken)({
      transport,
      onPaste: sendUserInput,
      onKey: createKeyHandler({
        isMac: di.inject(isMacInjectable),
        onTyping: sendUserInput,
        send: (data) => transport.sendMessage({ type: TerminalChannels.STDIN, data }),
      }),
      ...(linkHandlerKind !== undefined && {
        // Handlers are looked up when a link is followed. The first one of the kind gets the link,
        // and with none nothing happens.
        onLink: (link) =>
          di.injectMany(terminalLinkHandlerInjectionToken.for(linkHandlerKind))[0]?.(link),
      }),
    });

    const repaintIfOwed = () => {
      if (owesRepaint && isShown) {
        owesRepaint = false;
        transport.requestRepaint();
      }
    };

    const pasteFiles = async (files: readonly File[]) => {
      const quote = shellQuoteByFamily[shellFamilyOf(detectShellType(userShell.get()))];
      // Files whose path comes back empty are dropped. Two that remain are pasted as both quoted
      // paths, with a space between them and one after, ready for more typing. With none left,
      // there is neither paste nor focus.
      const paths = (await Promise.all(files.map(getPathForFile))).filter(Boolean);

      if (paths.length > 0) {
        emulator.paste(`${paths.map(quote).join(" ")} `);
        emulator.focus();
      }
    };

    const connect = () => {
      runInAction(() => hasEnded.set(false));
      transport.connect(getShellStart(startup));
    };

    // Does nothing while a departure begun by `leaveBeforeUnload` is pending, as the shell has
    // already been left by then.
    const leave = () => {
      // The next page knows what this one has shown.
      if (!transport.isUnloading()) {
        // The screen has to be read before `dispose`, which takes the emulator with it.
        transport.leave(emulator.getScreen(linesLeft).data);
        dispose();
      }
    };

    const dispose = disposer(
      transport.on("taken", () => {
        // This window gives up its emulator and listeners first; `onTaken` then drops the session
        // from the maps, so that a later `open` makes a new one.
        leave();
        onTaken();
      }),
      transport.on("close", () => {
        // Without the reset the transport would still count as listening, and `connect` would
        // return early on a restart.
        transport.reset();
        runInAction(() => hasEnded.set(true));
      }),
      transport.on("user-input", () => {
        for (const listen of di.injectMany(terminalUserInputListenerInjectionToken)) {
          listen({ sessionId });
        }
      }),
      transport.on("replayed", () => {
        owesRepaint = true;
        repaintIfOwed();
      }),
      addElementEventListener(emulator.element, "dragover", (event) => {
        // An element refuses a drop unless its dragover is prevented. Drags without files keep
        // their default behaviour.
        if (event.dataTransfer?.types.includes("Files")) {
          event.preventDefault();
          event.dataTransfer.dropEffect = "copy";
        }
      }),
      addElementEventListener(emulator.element, "drop", (event) => {
        // Keeps the browser from opening the dropped file by itself.
        event.preventDefault();
        void pasteFiles([...(event.dataTransfer?.files ?? [])]);
      }),
      screens.keep(sessionId, emulator),
      emulator,
    );

    // Comes after the listeners above, so that an early message, such as a replay or an exit,
    // finds them in place.
    connect();

    return {
      emulator,
      startup,
      hasEnded: computed(() => hasEnded.get()),
      restart: () => {
        connect();
        emulator.focus();
      },
      attachTo: (container) => {
        isShown = true;
        emulator.attachTo(container);
        // Makes good a repaint owed since a replay that came while no view showed the emulator.
        repaintIfOwed();
      },
      detach: () => {
        isShown = false;
        emulator.detach();
      },
      leave,
      leaveBeforeUnload: transport.leaveBeforeUnload,
      // Sends `close` to main where `leave` would hand over a screen, so nothing is kept for a
      // next page.
      destroy: () => {
        dispose();
        transport.destroy();
      },
    };
  };
});

/** The terminals of this window, by the ids of their sessions. */
export const terminalSessionsInjectable = make("terminal-sessions", (di) => {
  // Filled by `open` before anything is awaited, so two views that ask for the same id at once get
  // one session.
  const sessions = new Map<string, Promise<TerminalSessionOfWindow>>();
  // Filled when opening succeeds; sessions that are still starting are therefore missing from
  // `resumptions`.
  const started = observable.map<string, TerminalSessionOfWindow>([], { deep: false });

  const forget = (sessionId: string) => {
    sessions.delete(sessionId);
    runInAction(() => started.delete(sessionId));
  };

  return {
    /** How another window could go on with them. */
    resumptions: computed(() =>
      Array.from(started, ([sessionId, { startup }]) => ({
        sessionId,
        workingDirectory: startup.workingDirectory,
        resumeCommand: startup.resumeCommand,
        env: startup.environment,
      })),
    ),
    find: (sessionId: string) => sessions.get(sessionId),

    open: (session: SessionToOpen): Promise<TerminalSessionOfWindow> =>
      getOrInsertWith(sessions, session.sessionId, () => {
        const { sessionId } = session;
        const opening = di.inject(createSessionInjectable)(session, () => forget(sessionId));
        // Attached before the promise is handed out, so `started` holds the session by the time a
        // caller's own handler runs.
        opening.then(
          (opened) => runInAction(() => started.set(sessionId, opened)),
          // Another try is made by who asks next.
          () => sessions.delete(sessionId),
        );

        return opening;
      }),

    destroy: async (sessionId: string) => {
      // Read before `forget` drops it. For an id that is not open here this is undefined, and
      // nothing is destroyed.
      const session = sessions.get(sessionId);
      forget(sessionId);
      (await session)?.destroy();
    },

    leaveAll: () => {
      // Deleting the current entry while iterating is allowed for maps, and the remaining entries
      // are still visited.
      for (const [sessionId, { leave }] of started) {
        forget(sessionId);
        leave();
      }
    },

    leaveAllBeforeUnload: () => {
      // Nothing is forgotten here: if the page stays, its views go on with the same sessions.
      for (const { leaveBeforeUnload } of started.values()) {
        leaveBeforeUnload();
      }
    },
  };
});

export const destroyTerminalSessionInjectable = provide(
  destroyTerminalSessionInjectionToken,
  (di) => {
    const send = di.inject(messageChannelSenderForInjectionToken)(terminalInGeneralToMainChannel);

    return (sessionId) => {
      void di.inject(terminalSessionsInjectable).destroy(sessionId);
      // This window may not have shown it yet.
      send({ type: "close", tabId: sessionId });
    };
  },
);

/** The farewell of a page. What shells write from then on waits for the next one. */
export const leaveSessionsBeforeUnloadInjectable = getInjectable({
  id: "leave-terminal-sessions-before-unload",
  injectionToken: handOverBeforeUnloadInjectionToken,
  instantiate: (di) => () => di.inject(terminalSessionsInjectable).leaveAllBeforeUnload(),
});
