import { isEqual, uniq } from "es-toolkit";
import { type IObservableArray, observable, runInAction } from "mobx";
import type { WebSocket } from "ws";
import { z } from "zod";
import { json } from "#core/utilities/parsers/json.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { ReconnectingClient, type ReconnectingClientDependencies } from "./reconnecting-client.ts";
import { type CreateWebSocket, toWebSocketAddress } from "./web-sockets.ts";

const presenceMessage = z.object({ presence: z.object({ userIds: z.array(z.string()) }) });

type PresenceClientDependencies = ReconnectingClientDependencies & {
  readonly createWebSocket: CreateWebSocket;
};

/** Follows who is at a shared cluster. */
export class PresenceClient extends ReconnectingClient {
  readonly clusterId: string;
  /** The ids of users. */
  readonly presentUsers: IObservableArray<string> = observable.array<string>();
  readonly #tunnelServer: string;
  readonly #onClose: () => void;
  readonly #dependencies: PresenceClientDependencies;
  #socket: WebSocket | undefined;

  constructor(
    tunnelServer: string,
    token: string,
    clusterId: string,
    onClose: () => void,
    dependencies: PresenceClientDependencies,
  ) {
    super("PresenceClient", token, dependencies);
    this.#tunnelServer = tunnelServer;
    this.clusterId = clusterId;
    this.#onClose = onClose;
    this.#dependencies = dependencies;
  }

  async openSocket(): Promise<void> {
    const { logger, createWebSocket } = this.#dependencies;
    this.set({ open: true, connected: false });
    const socket = createWebSocket(toWebSocketAddress(this.#tunnelServer, "/client/presence"), {
      headers: { Authorization: `Bearer ${this.token}` },
    });
    this.#socket = socket;

    const lose = () => {
      // One that was replaced tells nothing of the one in its place.
      if (this.#socket === socket) {
        this.set({ connected: false });
        this.scheduleReconnect();
      }
    };

    socket.on("open", () => {
      logger.info(`connected to presence socket ${this.#tunnelServer}`);
      this.cancelReconnect();
      this.set({ connected: true });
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
    this.set({ open: false, connected: false });
    socket?.close();
    this.cancelReconnect();
    this.#onClose();
  }

  protected connect(): Promise<void> {
    return this.openSocket();
  }
}
