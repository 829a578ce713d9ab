/*
 * Keeps one multiplexed web socket to a tunnel server and opens encrypted streams over it.
 * openTunnel() fetches the public key and creates the socket and the multiplexer, whose handlers
 * report a loss to the inherited retry timer, which comes back through connect(). openStream()
 * needs the client that openTunnel() has set, and sends each stream's fresh key ahead of its data.
 * The count of streams stops and starts the idle cooldown, at whose end closeTunnel() tears
 * everything down.
 */
import {
  type Cipheriv,
  constants,
  createCipheriv,
  createDecipheriv,
  type Decipheriv,
  publicEncrypt,
  randomBytes,
} from "node:crypto";
import type { Agent } from "node:http";
import { type Readable, Transform, type Writable } from "node:stream";
import type { WebSocket } from "ws";
import type { Disposer } from "#core/utilities/values/types.ts";
import { QuarnMplexClient, type Stream } from "./multiplexer.ts";
import { ReconnectingClient, type ReconnectingClientDependencies } from "./reconnecting-client.ts";
import { releaseBytes } from "./release-bytes.ts";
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

type TunnelClientDependencies = ReconnectingClientDependencies & {
  readonly createWebSocket: CreateWebSocket;
  readonly createWebSocketDuplex: CreateWebSocketDuplex;
  readonly fetchTunnelPublicKey: FetchTunnelPublicKey;
  readonly attemptTimeoutMs: number;
  readonly keepaliveIntervalMs: number;
  readonly keepaliveTimeoutMs: number;
  /** How long a tunnel that nobody uses stays open. */
  readonly idleCooldownMs: number;
};

type TunnelStream = {
  /** What is encrypted. */
  readonly stream: Stream;
  /** Takes what to send. */
  readonly cipher: Writable;
  /** Gives what has arrived, and ends after the last of it. */
  readonly decipher: Readable;
};

/** The way to the agent in a shared cluster. What it carries is encrypted from here to there. */
export class TunnelClient extends ReconnectingClient {
  readonly algorithm = "aes-256-gcm";
  readonly tunnelServer: string;
  readonly #agent: Agent;
  readonly #onClose: () => void;
  readonly #dependencies: TunnelClientDependencies;
  #publicKey = "";
  #socket: WebSocket | undefined;
  #client: QuarnMplexClient | undefined;
  #streamCount = 0;
  #attemptInProgress = false;
  #cancelCooldown: Disposer | undefined;

  constructor(
    tunnelServer: string,
    token: string,
    agent: Agent,
    onClose: () => void,
    dependencies: TunnelClientDependencies,
  ) {
    super("TunnelClient", token, dependencies);
    this.tunnelServer = tunnelServer;
    this.#agent = agent;
    this.#onClose = onClose;
    this.#dependencies = dependencies;
  }

  get streamCount(): number {
    return this.#streamCount;
  }

  /** Whether whatever comes through it waits for one client that doesn't read. */
  get isHeldUp(): boolean {
    return this.#client?.isHeldUp ?? false;
  }

  /**
   * Serves the first opening and the retries alike. It resolves once the socket is created, not
   * once it is connected, which waitForConnected() tells. If the key can't be fetched it rejects,
   * and the tunnel stays wanted.
   */
  async openTunnel(): Promise<void> {
    const { fetchTunnelPublicKey, attemptTimeoutMs, keepaliveIntervalMs, keepaliveTimeoutMs } =
      this.#dependencies;

    if (!this.open) {
      this.set({ open: true });
      // It may never come to a stream.
      this.#startCooldown();
    }

    this.#attemptInProgress = true;
    // The former socket loses its listeners before the wait below, so that its late close or error
    // can't count as a loss of the new attempt.
    this.#discard();

    try {
      this.#publicKey = await fetchTunnelPublicKey({
        tunnelServer: this.tunnelServer,
        token: this.token,
        agent: this.#agent,
      });
    } catch (error) {
      this.#attemptInProgress = false;

      throw error;
    }

    // closeTunnel() may have run during the fetch, and then no socket may be made.
    if (!this.open) {
      this.#attemptInProgress = false;

      return;
    }

    this.set({ connected: false });
    const socket = this.#dependencies.createWebSocket(
      toWebSocketAddress(this.tunnelServer, "/client/connect"),
      {
        headers: { Authorization: `Bearer ${this.token}` },
        handshakeTimeout: attemptTimeoutMs,
      },
    );
    const client = new QuarnMplexClient();
    this.#socket = socket;
    this.#client = client;
    // It also bounds a web socket that never opens.
    client.enableKeepAlive(keepaliveIntervalMs, keepaliveTimeoutMs);
    // From here the attempt counts as under way until the socket opens or is lost, so a retry
    // timer that fires meanwhile does nothing in connect().
    this.#follow(socket, client);
  }

  #follow(socket: WebSocket, client: QuarnMplexClient) {
    const { logger, createWebSocketDuplex } = this.#dependencies;

    // An error is usually followed by a close, so this can run twice for one loss. The second run
    // merely replaces the pending timer.
    const lose = () => {
      client.unpipe();
      this.#attemptInProgress = false;
      this.set({ connected: false });
      this.scheduleReconnect();
    };

    // This schedules no retry itself: closing the socket brings its close event, and that leads to
    // lose().
    client.on("error", (error) => {
      logger.error("client error: ", error);

      if (socket.readyState === socket.OPEN) {
        socket.close();
      }
    });
    client.on("timeout", () => {
      logger.error("tunnel keepalive timed out");
      this.set({ connected: false });
      // close() would wait for an answer from a peer that has fallen silent, while terminate()
      // cuts the connection at once.
      socket.terminate();
      this.scheduleReconnect();
    });

    socket.on("open", () => {
      logger.info(`connected to tunnel server ${this.tunnelServer}`);
      const duplex = createWebSocketDuplex(socket);
      duplex.on("error", (error) => {
        logger.error("duplex error", error);
        client.unpipe();
        this.set({ connected: false });
        this.scheduleReconnect();
      });
      // client.unpipe() also detaches the duplex, so giving up the multiplexer closes the web
      // socket with it.
      duplex.on("unpipe", () => socket.close());
      client.pipe(duplex).pipe(client);
      // A timer left over from an earlier loss would otherwise fire after the attempt is done, and
      // openTunnel() would discard the socket that has just opened.
      this.cancelReconnect();
      this.#attemptInProgress = false;
      this.set({ connected: true });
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

  /**
   * The fields are cleared first, so that openStream() throws rather than use a client that is
   * being torn down. The socket's listeners go before terminate(), so that a deliberate end
   * schedules no retry.
   */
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

  /**
   * Both the timer and reconnectNow() lead here. A second attempt would discard the socket of the
   * one under way.
   */
  protected async connect(): Promise<void> {
    if (!this.#attemptInProgress) {
      await this.openTunnel();
    }
  }

  reconnectNow(): void {
    if (this.open && !this.connected) {
      this.cancelReconnect();
      void this.reconnect();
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
    // This comes before the teardown, because others check it: a key fetch under way then stops
    // after its wait, scheduleReconnect() arms nothing, and the last stream to end starts no
    // cooldown.
    this.set({ open: false });
    this.#discard();
    this.#attemptInProgress = false;
    this.set({ connected: false });
    this.cancelReconnect();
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
    const cipher = createCoder(createCipheriv(this.algorithm, key, iv));
    const decipher = createCoder(createDecipheriv(this.algorithm, key, iv));
    // A stream in use holds off the idle closing until the count is back at zero.
    this.#cancelCooldown?.();
    this.#streamCount += 1;

    stream.on("error", () => stream.end());
    // Comes when the cipher is no longer piped into the stream. With two streams the count goes
    // from 2 to 1 to 0, and only the last step starts the cooldown.
    stream.once("unpipe", () => {
      this.#streamCount -= 1;

      if (this.#streamCount <= 0 && this.open) {
        this.#startCooldown();
      }
    });

    // Written to the stream itself and before the pipe, so that it precedes all that the cipher
    // gives. Base64 has no hyphen, so the one in the middle parts key and IV without doubt.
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

  /**
   * Uses the public key from the latest openTunnel(), since each reconnect fetches it anew.
   */
  #encrypt(secret: Buffer) {
    return publicEncrypt(
      { key: this.#publicKey, padding: constants.RSA_PKCS1_OAEP_PADDING },
      secret,
    ).toString("base64");
  }
}

/**
 * Encrypts or decrypts what passes. There is no authentication tag, since the other end sends none: the coder itself
 * must not end.
 */
const createCoder = (coder: Cipheriv | Decipheriv) =>
  new Transform({
    transform: (chunk, _encoding, callback) => {
      const coded = coder.update(chunk);
      // The result is a buffer of its own, so the input can go. Whoever writes a chunk here must
      // not read it afterwards, as one that owns its whole memory is emptied.
      releaseBytes(chunk);
      callback(null, coded);
    },
  });
