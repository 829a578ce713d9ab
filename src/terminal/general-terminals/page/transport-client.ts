import { computed, observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import {
  enlistMessageChannelListenerInjectionToken,
  messageChannelSenderForInjectionToken,
} from "#core/messaging/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { createTypedEventEmitter } from "#core/utilities/events/event-emitter.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  type TerminalSize,
  type TerminalTransport,
  type TransportEvents,
  terminalScreensInjectionToken,
} from "#terminal/emulator/contracts.ts";
import { TerminalChannels } from "#terminal/frames/contracts.ts";
import {
  type MessageToWindows,
  type ShellStart,
  terminalInGeneralToMainChannel,
  terminalInGeneralToRendererChannel,
} from "../channels.ts";

type Events = TransportEvents & {
  /** What an earlier page had shown is there again. */
  readonly replayed: readonly [];
  /** Another window shows the session from now on. */
  readonly taken: readonly [];
  /** The user has typed into the session, in whatever window. */
  readonly "user-input": readonly [];
};

/** Joins the terminal of a session with its shell in main. */
export type TerminalInGeneralTransportClient = Omit<TerminalTransport, "on"> & {
  readonly on: ReturnType<typeof createTypedEventEmitter<Events>>["on"];
  /** Starts the shell, or comes back to it. */
  readonly connect: (start: ShellStart) => void;
  readonly requestRepaint: () => void;
  readonly sendUserInput: () => void;
  /** Leaves the shell, and what it has drawn, to the next page that opens the session. */
  readonly leave: (screen: string) => void;
  /** Leaves the shell to the page that is about to follow this one, but comes back if this one stays. */
  readonly leaveBeforeUnload: () => void;
  readonly isUnloading: () => boolean;
  /** Lets go of a shell that has ended, so that `connect` starts it once more. */
  readonly reset: () => void;
  /** Ends the session for good. */
  readonly destroy: Disposer;
};

/** How long a page takes to go, in milliseconds. */
const timeToGo = 1_000;

/** Until the terminal tells its own. */
const firstSize: TerminalSize = { cols: 80, rows: 30 };

export const createTransportClientInjectable = make(
  "create-terminal-in-general-transport-client",
  (di) => {
    const send = di.inject(messageChannelSenderForInjectionToken)(terminalInGeneralToMainChannel);
    const listen = di.inject(enlistMessageChannelListenerInjectionToken);
    const screens = di.inject(terminalScreensInjectionToken);
    const setTimer = di.inject(setControlledTimeoutInjectionToken);

    return (tabId: string): TerminalInGeneralTransportClient => {
      const events = createTypedEventEmitter<Events>();
      const isReadyState = observable.box(false);
      let stopListening: Disposer | undefined;
      let screenToShow = screens.take(tabId);
      let size = firstSize;
      let latestStart: ShellStart | undefined;
      let comeBack: Disposer | undefined;

      const open = () => {
        comeBack = undefined;

        if (latestStart) {
          send({ type: "open", tabId, ...size, ...latestStart });
        }
      };

      const setIsReady = (isReady: boolean) => runInAction(() => isReadyState.set(isReady));

      const becomeReady = () => {
        if (!isReadyState.get()) {
          setIsReady(true);
          events.emit("ready");
        }
      };

      const handle = (message: MessageToWindows) => {
        if (message.tabId !== tabId) {
          return;
        }

        if (message.type === "user-input") {
          events.emit("user-input");
        } else if (message.type === "taken") {
          // The window that takes it is told, too.
          if (isReadyState.get()) {
            events.emit("taken");
          }
        } else if (message.type === "exit") {
          setIsReady(false);
          events.emit("close");
        } else if (message.message.type === TerminalChannels.STDOUT) {
          becomeReady();
          events.emit("data", message.message.data);
        } else if (message.message.type === TerminalChannels.CONNECTED && screenToShow) {
          const screen = screenToShow;
          screenToShow = undefined;
          becomeReady();
          events.emit("data", screen);
          events.emit("replayed");
        }
      };

      const reset = () => {
        comeBack?.();
        comeBack = undefined;
        stopListening?.();
        stopListening = undefined;
        setIsReady(false);
      };

      return {
        on: events.on,
        isReady: computed(() => isReadyState.get()),

        connect: (start) => {
          if (stopListening) {
            return;
          }

          stopListening = listen({
            channel: terminalInGeneralToRendererChannel,
            handler: (message) => handle(message as MessageToWindows),
          });
          latestStart = start;
          open();
        },

        sendMessage: (message) => send({ type: "forward", tabId, message }),

        sendTerminalSize: (changed) => {
          const { cols: width, rows: height } = changed;
          size = changed;

          if (stopListening) {
            const message = { type: TerminalChannels.RESIZE, data: { width, height } };
            send({ type: "forward", tabId, message });
          }
        },

        requestRepaint: () => send({ type: "repaint", tabId }),
        sendUserInput: () => send({ type: "user-input", tabId }),

        leave: (screen) => {
          reset();
          send({ type: "leave", tabId, screen });
        },

        leaveBeforeUnload: () => {
          send({ type: "leave", tabId });
          comeBack = setTimer(open, timeToGo);
        },

        isUnloading: () => comeBack !== undefined,

        reset,

        destroy: () => {
          reset();
          send({ type: "close", tabId });
        },
      };
    };
  },
);
