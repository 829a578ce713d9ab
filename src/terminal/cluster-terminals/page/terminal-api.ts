/*
 * Joins a terminal tab with its shell over a web socket and reconnects when the connection drops.
 * `connect` fetches a token, opens the socket and leaves the rest to its handlers; the first
 * message from the shell makes the connection ready, and until then outgoing messages queue up.
 * How the socket closes decides what follows: the tab closes, the user is offered another shell,
 * or a new attempt is made after a second. The `socket` variable names the current connection, and
 * handlers of another one do nothing.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { requestChannelRequesterForInjectionToken } from "#core/messaging/contracts.ts";
import {
  setControlledIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "#core/timers/contracts.ts";
import { createTypedEventEmitter } from "#core/utilities/events/event-emitter.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { hostHeaderBaseForInternalApisInjectionToken } from "#kube/internal-proxy/contracts.ts";
import {
  type TerminalSize,
  type TerminalTransport,
  type TransportEvents,
  terminalScreensInjectionToken,
} from "#terminal/emulator/contracts.ts";
import { TerminalChannels, type TerminalMessage } from "#terminal/frames/contracts.ts";
import { pathOfShells, shellApiAuthTokenChannel, shellHasEndedCode } from "../channels.ts";
import type { ClusterTerminal } from "../contracts.ts";
import { toQuery } from "../targets.ts";

/** In milliseconds. */
const pingInterval = 30_000;
const reconnectDelay = 1_000;

/** The connection of a terminal with its shell in main. It comes back by itself, to the same shell. */
export type TerminalApi = TerminalTransport & {
  /** Goes on with the shell of the tab, or starts one. */
  readonly connect: () => Promise<void>;
  /** Whether the tab waits until the user asks for another shell. */
  readonly hasEnded: IComputedValue<boolean>;
  readonly restart: () => void;
  readonly hasCommandsWaiting: () => boolean;
  readonly destroy: Disposer;
};

export const createTerminalApiInjectable = getInjectable({
  id: "create-terminal-api",
  causesSideEffects: true,
  instantiate: (di) => {
    const host = di.inject(hostHeaderBaseForInternalApisInjectionToken);
    const requestToken = di.inject(requestChannelRequesterForInjectionToken)(
      shellApiAuthTokenChannel,
    );
    const screens = di.inject(terminalScreensInjectionToken);
    const setTimer = di.inject(setControlledTimeoutInjectionToken);
    const setClock = di.inject(setControlledIntervalInjectionToken);
    const logger = di.inject(prefixedLoggerInjectable, "TERMINAL-API");

    return ({
      tabId,
      terminal,
      isNew,
    }: {
      readonly tabId: string;
      readonly terminal: ClusterTerminal;
      /** Whether the user has just opened the tab. */
      readonly isNew: boolean;
    }): TerminalApi => {
      const { clusterId } = terminal;
      const events = createTypedEventEmitter<TransportEvents>();
      const isReadyState = observable.box(false);
      const hasEndedState = observable.box(false);
      const pendingMessages: TerminalMessage[] = [];
      let screenToShow = screens.take(tabId);
      /** Until the shell answers, since the connection may be lost before. */
      let isAskedFor = isNew;
      let socket: WebSocket | undefined;
      let size: TerminalSize | undefined;
      let isDestroyed = false;
      let cancelReconnect: Disposer | undefined;

      const setIsReady = (isReady: boolean) => runInAction(() => isReadyState.set(isReady));

      const sendNow = (message: TerminalMessage) => socket?.send(JSON.stringify(message));

      const sendSize = () => {
        if (size) {
          const { cols: width, rows: height } = size;
          sendNow({ type: TerminalChannels.RESIZE, data: { width, height } });
        }
      };

      // Clears `isAskedFor` first: from now on a reconnect asks to go on with this shell and not
      // for another. The state is set before the event, so what listeners send goes out at once,
      // ahead of the queue. `splice(0)` empties the queue, so a later reconnect does not send it
      // again.
      const becomeReady = () => {
        isAskedFor = false;
        setIsReady(true);
        events.emit("ready");
        pendingMessages.splice(0).forEach(sendNow);
      };

      /** Brings back what the page before had shown. */
      const showScreen = () => {
        if (screenToShow) {
          events.emit("data", screenToShow);
          screenToShow = undefined;
        }
      };

      const handleMessage = (message: TerminalMessage) => {
        if (
          message.type !== TerminalChannels.STDOUT &&
          message.type !== TerminalChannels.CONNECTED
        ) {
          logger.warn(`unknown or unhandleable api message type: ${message.type}`);
          return;
        }

        // Either type proves that a shell is there. Readiness comes first, since what is shown
        // before "ready" counts as being about the connection.
        if (!isReadyState.get()) {
          becomeReady();
        }

        // If output comes first, the saved screen is dropped; if CONNECTED comes first, the saved
        // screen is shown and output follows it.
        if (message.type === TerminalChannels.STDOUT) {
          events.emit("data", message.data);
          screenToShow = undefined;
        } else {
          showScreen();
        }
      };

      const connect = async (): Promise<void> => {
        let shellToken: string;

        try {
          // Each token admits one socket.
          shellToken = await requestToken({ clusterId, tabId });
        } catch (error) {
          logger.error("got no token for the shell", error);
          // A failed request is treated like a lost connection: it is tried again after the delay,
          // with no limit on attempts.
          connectLater();
          return;
        }

        // The tab may have closed while the token was on its way. `destroy` has then already run
        // and would not close a socket opened now.
        if (isDestroyed) {
          return;
        }

        // A local terminal adds no target, so its query has only the id, the token and
        // `isAskedFor`; a node terminal adds `type=node` and `node`.
        const query = new URLSearchParams({
          ...toQuery(terminal),
          id: tabId,
          shellToken,
          isAskedFor: String(isAskedFor),
        });
        const opened = new WebSocket(`wss://${clusterId}.${host}${pathOfShells}?${query}`);
        socket = opened;

        opened.onmessage = ({ data }) => {
          if (opened !== socket) {
            return;
          }

          try {
            handleMessage(JSON.parse(data));
          } catch (error) {
            logger.error("failed to handle api message", error);
          }
        };

        opened.onclose = ({ code, wasClean }) => {
          if (opened !== socket) {
            return;
          }

          setIsReady(false);

          // A clean close with code 1000 closes the tab. A dropped network gives 1006, which falls
          // through to the reconnect.
          if (wasClean && code === 1000) {
            events.emit("close");
          } else if (code === shellHasEndedCode) {
            // It is now known that there is no shell, so "ready" is due, and the saved screen must
            // follow it.
            events.emit("ready");
            showScreen();
            runInAction(() => hasEndedState.set(true));
          } else {
            connectLater();
          }
        };
      };

      const connectLater = () => {
        cancelReconnect = setTimer(() => void connect(), reconnectDelay);
      };

      // Runs from creation until `destroy`, across reconnects, and skips its turn while no shell
      // is ready.
      const stopPing = setClock(() => {
        if (isReadyState.get()) {
          sendNow({ type: TerminalChannels.PING });
        }
      }, pingInterval);

      return {
        on: events.on,
        isReady: computed(() => isReadyState.get()),
        connect,
        hasEnded: computed(() => hasEndedState.get()),

        restart: () => {
          // Without this the next connection would only ask for the shell that has ended.
          isAskedFor = true;
          runInAction(() => hasEndedState.set(false));
          events.emit("data", "\r\n");
          void connect();
        },

        hasCommandsWaiting: () => pendingMessages.length > 0,

        sendMessage: (message) => {
          if (isReadyState.get()) {
            sendNow(message);
          } else {
            pendingMessages.push(message);
          }
        },

        sendTerminalSize: (changed) => {
          size = changed;

          if (isReadyState.get()) {
            sendSize();
          }
        },

        destroy: () => {
          // `socket` is cleared before the close, so that the close handler finds itself outdated
          // and neither closes the tab nor reconnects.
          const closed = socket;
          isDestroyed = true;
          socket = undefined;
          cancelReconnect?.();
          stopPing();
          closed?.close();
        },
      };
    };
  },
});
