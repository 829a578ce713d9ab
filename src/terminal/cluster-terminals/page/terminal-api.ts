import { throttle } from "es-toolkit";
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { requestChannelRequesterForInjectionToken } from "#core/messaging/contracts.ts";
import {
  setControlledIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "#core/timers/contracts.ts";
import {
  createTypedEventEmitter,
  type TypedEventEmitter,
} from "#core/utilities/events/event-emitter.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { hostHeaderBaseForInternalApisInjectionToken } from "#kube/internal-proxy/contracts.ts";
import type { TerminalSize } from "#terminal/emulator/contracts.ts";
import { TerminalChannels, type TerminalMessage } from "#terminal/frames/contracts.ts";
import { pathOfShells, shellApiAuthTokenChannel } from "../channels.ts";
import type { ClusterTerminal } from "../contracts.ts";
import { toQuery } from "../targets.ts";
import { terminalScreensInjectable } from "./screens.ts";

/** In milliseconds. */
const pingInterval = 30_000;
const reconnectDelay = 1_000;
const pauseBetweenStoring = 250;

/** Until the terminal tells its own. */
const firstSize: TerminalSize = { cols: 120, rows: 80 };

type TerminalEvents = {
  readonly ready: readonly [];
  readonly data: readonly [data: string];
  /** The shell has ended, and the terminal can go. */
  readonly close: readonly [];
};

/** The connection of a terminal with its shell in main. It comes back by itself, to the same shell. */
export type TerminalApi = {
  readonly on: TypedEventEmitter<TerminalEvents>["on"];
  /** Whether the shell is there. */
  readonly isReady: IComputedValue<boolean>;
  readonly connect: () => Promise<void>;
  /** What is sent before the shell is there waits for it. */
  readonly sendMessage: (message: TerminalMessage) => void;
  readonly sendTerminalSize: (size: TerminalSize) => void;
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
    const screens = di.inject(terminalScreensInjectable);
    const setTimeout = di.inject(setControlledTimeoutInjectionToken);
    const setInterval = di.inject(setControlledIntervalInjectionToken);
    const logger = di.inject(prefixedLoggerInjectable, "TERMINAL-API");

    return ({
      tabId,
      terminal,
    }: {
      readonly tabId: string;
      readonly terminal: ClusterTerminal;
    }): TerminalApi => {
      const { clusterId } = terminal;
      const events = createTypedEventEmitter<TerminalEvents>();
      const isReadyState = observable.box(false);
      const pendingMessages: TerminalMessage[] = [];
      let screenToShow = screens.take(tabId);
      let socket: WebSocket | undefined;
      let size = firstSize;
      let isDestroyed = false;
      let cancelReconnect: Disposer | undefined;

      const setIsReady = (isReady: boolean) => runInAction(() => isReadyState.set(isReady));

      const sendNow = (message: TerminalMessage) => socket?.send(JSON.stringify(message));

      const storeLastData = throttle(
        (data: string) => screens.storeLastData(tabId, data),
        pauseBetweenStoring,
      );

      const sendMessage = (message: TerminalMessage) => {
        if (isReadyState.get()) {
          sendNow(message);
        } else {
          pendingMessages.push(message);
        }
      };

      const sendSize = () =>
        sendNow({ type: TerminalChannels.RESIZE, data: { width: size.cols, height: size.rows } });

      const becomeReady = () => {
        setIsReady(true);
        events.emit("ready");
        sendSize();
        pendingMessages.splice(0).forEach(sendNow);
      };

      const connect = async (): Promise<void> => {
        let shellToken: string;

        try {
          shellToken = await requestToken({ clusterId, tabId });
        } catch (error) {
          logger.error("got no token for the shell", error);
          connectLater();
          return;
        }

        if (isDestroyed) {
          return;
        }

        const query = new URLSearchParams({ ...toQuery(terminal), id: tabId, shellToken });
        const opened = new WebSocket(`wss://${clusterId}.${host}${pathOfShells}?${query}`);
        socket = opened;

        const handleMessage = (message: TerminalMessage) => {
          if (
            message.type !== TerminalChannels.STDOUT &&
            message.type !== TerminalChannels.CONNECTED
          ) {
            logger.warn(`unknown or unhandleable api message type: ${message.type}`);
            return;
          }

          if (!isReadyState.get()) {
            becomeReady();
          }

          if (message.type === TerminalChannels.STDOUT) {
            storeLastData(message.data);
            events.emit("data", message.data);
          } else if (screenToShow) {
            events.emit("data", screenToShow);
          }

          screenToShow = undefined;
        };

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

          if (wasClean && code === 1000) {
            events.emit("close");
          } else {
            connectLater();
          }
        };
      };

      const connectLater = () => {
        cancelReconnect = setTimeout(() => void connect(), reconnectDelay);
      };

      const stopPing = setInterval(() => {
        if (isReadyState.get()) {
          sendNow({ type: TerminalChannels.PING });
        }
      }, pingInterval);

      return {
        on: events.on,
        isReady: computed(() => isReadyState.get()),
        connect,
        sendMessage,

        sendTerminalSize: (changed: TerminalSize) => {
          size = changed;

          if (isReadyState.get()) {
            sendSize();
          }
        },

        /** Ends the shell, too. */
        destroy: () => {
          const closed = socket;
          isDestroyed = true;
          socket = undefined;
          cancelReconnect?.();
          stopPing();
          storeLastData.cancel();
          screens.forget(tabId);
          closed?.close();
        },
      };
    };
  },
});
