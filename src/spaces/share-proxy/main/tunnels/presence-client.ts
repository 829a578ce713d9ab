import { isEqual, uniq } from "es-toolkit";
import { type IObservableArray, observable, runInAction } from "mobx";
import type { WebSocket } from "ws";
import { z } from "zod";
import type { Logger } from "#core/logging/contracts.ts";
import type { SetTimer } from "#core/timers/contracts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { waitForConnected } from "./wait-for-connected.ts";
import { type CreateWebSocket, toWebSocketAddress } from "./web-sockets.ts";

const presenceMessage = z.object({ presence: z.object({ userIds: z.array(z.string()) }) });

export type PresenceClientDependencies = {
  readonly logger: Pick<Logger, "info" | "error">;
  readonly createWebSocket: CreateWebSocket;
  readonly setControlledTimeout: SetTimer;
  readonly reconnectDelayMs: number;
};

/** Knows who is at a shared cluster. */
export class PresenceClient {
  readonly clusterId: string;
  /** The ids of users. */
  readonly presentUsers: IObservableArray<string> = observable.array<string>();
  readonly #tunnelServer: string;
  readonly #onClose: () => void;
  readonly #dependencies: PresenceClientDependencies;
  readonly #connected = observable.box(false);
  readonly #open = observable.box(false);
  #token: string;
  #socket: WebSocket | undefined;
  #cancelReconnect: Disposer | undefined;

  constructor(
    tunnelServer: string,
    token: string,
    clusterId: string,
    onClose: () => void,
    dependencies: PresenceClientDependencies,
  ) {
    this.#tunnelServer = tunnelServer;
    this.#token = token;
    this.clusterId = clusterId;
    this.#onClose = onClose;
    this.#dependencies = dependencies;
  }

  get connected(): boolean {
    return this.#connected.get();
  }

  get open(): boolean {
    return this.#open.get();
  }

  updateToken(token: string): void {
    this.#token = token;
  }

  waitForConnected(milliseconds?: number): Promise<boolean> {
    return waitForConnected(this, milliseconds);
  }

  async openSocket(): Promise<void> {
    const { logger, createWebSocket } = this.#dependencies;
    this.#set({ open: true, connected: false });
    const socket = createWebSocket(toWebSocketAddress(this.#tunnelServer, "/client/presence"), {
      headers: { Authorization: `Bearer ${this.#token}` },
    });
    this.#socket = socket;

    const lose = () => {
      // One that was replaced tells nothing of the one in its place.
      if (this.#socket === socket) {
        this.#set({ connected: false });
        this.#scheduleReconnect();
      }
    };

    socket.on("open", () => {
      logger.info(`connected to presence socket ${this.#tunnelServer}`);
      this.#cancelReconnect?.();
      this.#set({ connected: true });
    });
    socket.on("message", (message) => {
      const text = String(message);
      logger.info(`presence socket message for ${this.#tunnelServer}: ${text}`);
      const { data } = presenceMessage.safeParse(unwrapResultOrUndefined(json.parse(text)));

      if (data && !isEqual(data.presence.userIds, this.presentUsers)) {
        runInAction(() => this.presentUsers.replace(uniq(data.presence.userIds)));
      }
    });
    socket.on("end", () => {
      logger.info("presence server connection ended");
      lose();
    });
    socket.on("close", () => {
      logger.info("presence server connection closed");
      lose();
    });
    socket.on("error", (error) => {
      logger.info(`error on presence socket: ${error.message}`);
      logger.error("socket error", error);
      lose();
    });
  }

  closeSocket(): void {
    this.#dependencies.logger.info(`presence socket ${this.#tunnelServer} closed`);
    const socket = this.#socket;
    this.#socket = undefined;
    this.#set({ open: false, connected: false });
    socket?.close();
    this.#cancelReconnect?.();
    this.#onClose();
  }

  #set({ open = this.open, connected = this.connected }) {
    runInAction(() => {
      this.#open.set(open);
      this.#connected.set(connected);
    });
  }

  #scheduleReconnect() {
    this.#cancelReconnect?.();

    if (this.open && !this.connected) {
      this.#cancelReconnect = this.#dependencies.setControlledTimeout(
        () => void this.#reconnect(),
        this.#dependencies.reconnectDelayMs,
      );
    }
  }

  async #reconnect() {
    try {
      await this.openSocket();
    } catch (error) {
      this.#dependencies.logger.error("PresenceClient reconnect failed, retrying ...", error);
      this.#scheduleReconnect();
    }
  }
}
