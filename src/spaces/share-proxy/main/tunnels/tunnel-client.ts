import {
  constants,
  createCipheriv,
  createDecipheriv,
  publicEncrypt,
  randomBytes,
} from "node:crypto";
import type { Agent } from "node:http";
import { type Readable, Transform, type Writable } from "node:stream";
import { observable, runInAction } from "mobx";
import type { WebSocket } from "ws";
import type { Logger } from "#core/logging/contracts.ts";
import type { SetTimer } from "#core/timers/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { QuarnMplexClient, type Stream } from "./multiplexer.ts";
import { waitForConnected } from "./wait-for-connected.ts";
import {
  type CreateWebSocket,
  type CreateWebSocketDuplex,
  toWebSocketAddress,
} from "./web-sockets.ts";

export type FetchTunnelPublicKey = (request: {
  readonly tunnelServer: string;
  readonly token: string;
  readonly agent: Agent;
}) => Promise<string>;

export type TunnelClientDependencies = {
  readonly logger: Pick<Logger, "info" | "error">;
  readonly createWebSocket: CreateWebSocket;
  readonly createWebSocketDuplex: CreateWebSocketDuplex;
  readonly fetchTunnelPublicKey: FetchTunnelPublicKey;
  readonly setControlledTimeout: SetTimer;
  readonly attemptTimeoutMs: number;
  readonly keepaliveIntervalMs: number;
  readonly keepaliveTimeoutMs: number;
  readonly reconnectDelayMs: number;
  /** How long a tunnel that nobody uses stays open. */
  readonly idleCooldownMs: number;
};

export type TunnelStream = {
  /** What is encrypted. */
  readonly stream: Stream;
  /** Takes what to send. */
  readonly cipher: Writable;
  /** Gives what has arrived, and ends after the last of it. */
  readonly decipher: Readable;
};

/** The way to the agent in a shared cluster. What it carries is encrypted from here to there. */
export class TunnelClient {
  readonly algorithm = "aes-256-gcm";
  readonly tunnelServer: string;
  readonly #agent: Agent;
  readonly #onClose: () => void;
  readonly #dependencies: TunnelClientDependencies;
  readonly #connected = observable.box(false);
  readonly #open = observable.box(false);
  #token: string;
  #publicKey = "";
  #socket: WebSocket | undefined;
  #client: QuarnMplexClient | undefined;
  #streamCount = 0;
  #attemptInProgress = false;
  #cancelReconnect: Disposer | undefined;
  #cancelCooldown: Disposer | undefined;

  constructor(
    tunnelServer: string,
    token: string,
    agent: Agent,
    onClose: () => void,
    dependencies: TunnelClientDependencies,
  ) {
    this.tunnelServer = tunnelServer;
    this.#token = token;
    this.#agent = agent;
    this.#onClose = onClose;
    this.#dependencies = dependencies;
  }

  get connected(): boolean {
    return this.#connected.get();
  }

  /** Whether the tunnel is wanted. */
  get open(): boolean {
    return this.#open.get();
  }

  get streamCount(): number {
    return this.#streamCount;
  }

  /** Whether whatever comes through it waits for one client that doesn't read. */
  get isHeldUp(): boolean {
    return this.#client?.isHeldUp ?? false;
  }

  updateToken(token: string): void {
    this.#token = token;
  }

  waitForConnected(milliseconds?: number): Promise<boolean> {
    return waitForConnected(this, milliseconds);
  }

  async openTunnel(): Promise<void> {
    const { fetchTunnelPublicKey, attemptTimeoutMs, keepaliveIntervalMs, keepaliveTimeoutMs } =
      this.#dependencies;

    if (!this.open) {
      runInAction(() => this.#open.set(true));
      // It may never come to a stream.
      this.#startCooldown();
    }

    this.#attemptInProgress = true;
    this.#discard();

    try {
      this.#publicKey = await fetchTunnelPublicKey({
        tunnelServer: this.tunnelServer,
        token: this.#token,
        agent: this.#agent,
      });
    } catch (error) {
      this.#attemptInProgress = false;

      throw error;
    }

    if (!this.open) {
      this.#attemptInProgress = false;

      return;
    }

    this.#setConnected(false);
    const socket = this.#dependencies.createWebSocket(
      toWebSocketAddress(this.tunnelServer, "/client/connect"),
      {
        headers: { Authorization: `Bearer ${this.#token}` },
        handshakeTimeout: attemptTimeoutMs,
      },
    );
    const client = new QuarnMplexClient();
    this.#socket = socket;
    this.#client = client;
    // It also bounds a web socket that never opens.
    client.enableKeepAlive(keepaliveIntervalMs, keepaliveTimeoutMs);
    this.#follow(socket, client);
  }

  #follow(socket: WebSocket, client: QuarnMplexClient) {
    const { logger, createWebSocketDuplex } = this.#dependencies;

    const lose = () => {
      client.unpipe();
      this.#attemptInProgress = false;
      this.#setConnected(false);
      this.#scheduleReconnect();
    };

    client.on("error", (error) => {
      logger.error("client error: ", error);

      if (socket.readyState === socket.OPEN) {
        socket.close();
      }
    });
    client.on("timeout", () => {
      logger.error("tunnel keepalive timed out");
      this.#setConnected(false);
      socket.terminate();
      this.#scheduleReconnect();
    });

    socket.on("open", () => {
      logger.info(`connected to tunnel server ${this.tunnelServer}`);
      const duplex = createWebSocketDuplex(socket);
      duplex.on("error", (error) => {
        logger.error("duplex error", error);
        client.unpipe();
        this.#setConnected(false);
        this.#scheduleReconnect();
      });
      duplex.on("unpipe", () => socket.close());
      client.pipe(duplex).pipe(client);
      this.#cancelReconnect?.();
      this.#attemptInProgress = false;
      this.#setConnected(true);
    });
    socket.on("end", () => {
      logger.info("tunnel server connection ended");
      lose();
    });
    socket.on("close", () => {
      logger.info("tunnel server connection closed");
      lose();
    });
    socket.on("error", (error) => {
      logger.error("socket error", error);
      lose();
    });
  }

  #setConnected(connected: boolean) {
    runInAction(() => this.#connected.set(connected));
  }

  #discard() {
    const socket = this.#socket;
    const client = this.#client;
    this.#socket = undefined;
    this.#client = undefined;
    socket?.removeAllListeners();
    // A socket that has yet to open fails when it is ended.
    socket?.on("error", () => {});
    socket?.terminate();

    if (client) {
      client.disableKeepAlive();
      client.unpipe();

      for (const stream of client.streams.values()) {
        stream.destroy();
      }

      client.end();
    }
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
    if (this.#attemptInProgress) {
      return;
    }

    try {
      await this.openTunnel();
    } catch (error) {
      this.#dependencies.logger.error("TunnelClient reconnect failed, retrying ...", error);
      this.#scheduleReconnect();
    }
  }

  reconnectNow(): void {
    if (this.open && !this.connected) {
      this.#cancelReconnect?.();
      void this.#reconnect();
    }
  }

  /** Closes the tunnel for good. */
  closeTunnel(): void {
    const { logger } = this.#dependencies;

    if (!this.open) {
      logger.info(`tunnel ${this.tunnelServer} already closed`);

      return;
    }

    logger.info(`tunnel ${this.tunnelServer} closed`);
    runInAction(() => this.#open.set(false));
    this.#discard();
    this.#attemptInProgress = false;
    this.#setConnected(false);
    this.#cancelReconnect?.();
    this.#cancelCooldown?.();
    this.#onClose();
  }

  openStream(): TunnelStream {
    if (!this.#client) {
      throw new Error("Client not set in TunnelClient");
    }

    const stream = this.#client.openStream();
    const key = randomBytes(32);
    const iv = randomBytes(16);
    const cipher = createCipheriv(this.algorithm, key, iv);
    const decipher = createDecipher(this.algorithm, key, iv);
    this.#cancelCooldown?.();
    this.#streamCount += 1;

    stream.on("error", () => stream.end());
    stream.once("unpipe", () => {
      this.#streamCount -= 1;

      if (this.#streamCount <= 0 && this.open) {
        this.#startCooldown();
      }
    });

    stream.write(`QuarN-Enc-Key: ${this.#encrypt(key)}-${this.#encrypt(iv)}\r\n\r\n`);
    cipher.pipe(stream).pipe(decipher);

    return { stream, cipher, decipher };
  }

  #startCooldown() {
    this.#cancelCooldown = this.#dependencies.setControlledTimeout(
      () => this.closeTunnel(),
      this.#dependencies.idleCooldownMs,
    );
  }

  #encrypt(secret: Buffer) {
    return publicEncrypt(
      { key: this.#publicKey, padding: constants.RSA_PKCS1_OAEP_PADDING },
      secret,
    ).toString("base64");
  }
}

/** Decrypts without an authentication tag, which the other end sends none of. So the decryptor itself must not end. */
const createDecipher = (algorithm: "aes-256-gcm", key: Buffer, iv: Buffer) => {
  const decipher = createDecipheriv(algorithm, key, iv);

  return new Transform({
    transform: (chunk, _encoding, callback) => callback(null, decipher.update(chunk)),
  });
};
