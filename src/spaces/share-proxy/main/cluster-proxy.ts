/*
 * Takes TLS connections on a local port and carries each through a tunnel to the cluster that its
 * token names. A parser first finds the token in what the client sends. If the token is among the
 * accepted ones, the tunnel of its cluster is reused or opened under a lock, and the connection is
 * piped through a stream of its own. The current clients of each cluster are in an observable map,
 * which is changed only in actions, while tunnels that were replaced wait in a set until they
 * close.
 */
import { once } from "node:events";
import type { Agent } from "node:http";
import type { AddressInfo } from "node:net";
import type { Server, TLSSocket } from "node:tls";
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import type { Log } from "#core/logging/contracts.ts";
import type { SetTimer } from "#core/timers/contracts.ts";
import { Mutex } from "#core/utilities/concurrency/semaphores.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  type AcceptedTokens,
  type ClusterTokenClaims,
  readClusterToken,
} from "./accepted-tokens.ts";
import type { PresenceClient } from "./tunnels/presence-client.ts";
import type { TunnelClient } from "./tunnels/tunnel-client.ts";
import { _TunnelTokenParser } from "./tunnels/tunnel-token-parser.ts";

/**
 * The two end together: when the tunnel closes, its callback closes the presence socket.
 */
type Clients = {
  readonly tunnelClient: TunnelClient;
  readonly presenceClient: PresenceClient;
};

type ClusterProxyDependencies = {
  readonly certificate: { readonly cert: string };
  /** Serves with that certificate. */
  readonly server: Server;
  readonly setControlledTimeout: SetTimer;
  readonly setControlledInterval: SetTimer;
  readonly logInfo: Log;
  readonly logDebug: Log;
  readonly logError: Log;
  /**
   * Has to call onClose when the tunnel ends, since that is how the proxy forgets it.
   */
  readonly getTunnelClient: (
    tunnelServer: string,
    token: string,
    agent: Agent,
    onClose: () => void,
  ) => TunnelClient;
  readonly getPresenceClient: (
    tunnelServer: string,
    token: string,
    clusterId: string,
  ) => PresenceClient;
  readonly agent: Agent;
  readonly tunnelConnectWaitMs: number;
  readonly acceptedTokens: AcceptedTokens;
};

/**
 * How long a client may take to send its token before its connection is ended.
 */
const longestWaitForToken = 5_000;

/**
 * Writes the response by hand, since the server speaks plain TLS and knows nothing of HTTP. Does
 * nothing if the connection has already been ended, as writing then would be an error.
 */
const answer = (connection: TLSSocket, status: string, text = "") => {
  if (!connection.writableEnded) {
    connection.end(`HTTP/1.1 ${status}\r\n\r\n${text}`);
  }
};

const unavailable = "503 Service Unavailable";

/** Leads the connections of this machine to shared clusters, each through the tunnel of its cluster. */
export class ClusterProxy {
  readonly algorithm = "aes-256-gcm";
  readonly #dependencies: ClusterProxyDependencies;
  /**
   * Only the entries are observed. The pairs of clients stay plain objects.
   */
  readonly #clients = observable.map<string, Clients>([], { deep: false });
  /** Tunnels that serve their connections to the end, and take no others. */
  readonly #leftTunnels = new Set<TunnelClient>();
  /** Only one at a time makes the tunnel of a cluster. */
  readonly #locks = new Map<string, Mutex>();
  /** How many connections have a stream. */
  activeSockets = 0;
  #paused = false;
  #stopCounting: Disposer | undefined;

  constructor(dependencies: ClusterProxyDependencies) {
    this.#dependencies = dependencies;
  }

  /**
   * Undefined while the server doesn't listen, since address() is null then.
   */
  get port(): number | undefined {
    return (this.#dependencies.server.address() as AddressInfo | null)?.port;
  }

  get isRunning(): boolean {
    return Boolean(this.#dependencies.server.address());
  }

  async start(): Promise<void> {
    const { server, logInfo, logDebug, setControlledInterval } = this.#dependencies;
    // Taken off first, so that a second start doesn't have each connection handled twice.
    server.off("secureConnection", this.#onConnection);
    server.on("secureConnection", this.#onConnection);
    // Port 0 has the system choose a free port, which is known only once the server listens. The
    // address keeps other machines out.
    await once(server.listen(0, "127.0.0.1"), "listening");
    logInfo(`cluster proxy started on port ${this.port}`);
    logInfo(`cluster proxy is using ${this.algorithm} for end-to-end encryption`);
    this.#stopCounting?.();
    this.#stopCounting = setControlledInterval(() => {
      if (this.activeSockets > 0) {
        logDebug(`${this.activeSockets} active sockets`);
      }
    }, 15_000);
  }

  stop(): void {
    const { server } = this.#dependencies;
    this.closeTunnels();
    server.off("secureConnection", this.#onConnection);
    // Only stops taking new connections and leaves those that exist, so the tunnels are closed
    // separately.
    server.close();
    this.#stopCounting?.();
  }

  /** Refuses every connection from now on. */
  pause(): void {
    // A tunnel that is just being opened isn't in the map, so closing all tunnels misses it. It
    // meets this flag as soon as it is open.
    this.#paused = true;
    this.closeTunnels();
    this.#dependencies.logInfo("proxy paused");
  }

  resume(): void {
    this.#paused = false;
    this.#dependencies.logInfo("proxy resumed");
  }

  closeTunnel(clusterId: string): void {
    const clients = this.#clients.get(clusterId);
    runInAction(() => this.#clients.delete(clusterId));

    // An open tunnel closes its presence socket through its callback. One that isn't open can't be
    // relied on for that, so the socket is closed directly.
    if (clients?.tunnelClient.open) {
      clients.tunnelClient.closeTunnel();
    } else {
      clients?.presenceClient.closeSocket();
    }
  }

  closeTunnels(): void {
    // Goes through a copy, since closing takes entries out of the map.
    for (const clusterId of [...this.#clients.keys()]) {
      this.closeTunnel(clusterId);
    }

    for (const tunnelClient of [...this.#leftTunnels]) {
      tunnelClient.closeTunnel();
    }
  }

  /** Leads whoever comes from now on through another. */
  #leaveTunnel(clusterId: string, tunnelClient: TunnelClient) {
    const clients = this.#clients.get(clusterId);

    // Several streams of one tunnel may starve one after another. Only the first finds it still
    // current, and a newer tunnel is left alone.
    if (clients?.tunnelClient === tunnelClient) {
      this.#leftTunnels.add(tunnelClient);
      runInAction(() => this.#clients.delete(clusterId));
      clients.presenceClient.closeSocket();
    }
  }

  /** The ids of the users who are at a shared cluster now. */
  presentUsersForCluster(clusterId: string): IComputedValue<readonly string[]> {
    return computed(() => [...(this.#clients.get(clusterId)?.presenceClient.presentUsers ?? [])]);
  }

  /**
   * Is a field, so that adding and removing the listener use the same function and "this" stays
   * the proxy.
   */
  readonly #onConnection = (connection: TLSSocket) => {
    const { setControlledTimeout, logError } = this.#dependencies;
    const cancelTimeout = setControlledTimeout(() => connection.end(), longestWaitForToken);
    connection.setKeepAlive(true);
    connection.on("error", (error) => logError(`socket error ${error}`));
    connection.once("close", cancelTimeout);

    const parser = new _TunnelTokenParser((token) => {
      cancelTimeout();
      // Failures that have no answer of their own end here, and the client sees its connection
      // break off.
      this.#handle(parser, connection, token).catch((error) => {
        logError("Could not lead a connection to its shared cluster", error);
        connection.destroy();
      });
    });
    parser.on("error", () => connection.destroy());
    connection.pipe(parser);
  };

  async #handle(parser: _TunnelTokenParser, connection: TLSSocket, token: string) {
    const { acceptedTokens, tunnelConnectWaitMs } = this.#dependencies;

    if (this.#paused) {
      answer(connection, unavailable, "Cluster Connect is offline");

      return;
    }

    // The claims are read only once the token is known as one of ours, so no foreign token can
    // choose the relay.
    const claims = acceptedTokens.has(token) ? readClusterToken(token) : undefined;

    if (!claims) {
      answer(connection, "401 Unauthorized");

      return;
    }

    try {
      // Of connections that arrive together, the first opens the tunnel, and the next ones find it
      // in the map and share it.
      await this.#getLock(claims.clusterId).protect(() => this.#ensureTunnel(claims, token));
    } catch (error) {
      // The relay may have moved. A new token says where it is now.
      acceptedTokens.withdraw(token);
      answer(
        connection,
        unavailable,
        `Cluster Connect not yet ready: ${(error as Error).message.trim()}`,
      );

      return;
    }

    // Looked up again, since the tunnel may have closed after the lock was released.
    const { tunnelClient } = this.#clients.get(claims.clusterId) ?? {};

    if (!tunnelClient) {
      throw new Error(`Tunnel client ${claims.clusterId} missing`);
    }

    // Waits outside the lock, so that others for this cluster aren't queued behind this wait.
    if (!(await tunnelClient.waitForConnected(tunnelConnectWaitMs))) {
      acceptedTokens.withdraw(token);
      answer(
        connection,
        unavailable,
        "Cluster Connect not ready: tunnel connection not established",
      );

      return;
    }

    // The client may have left during the waits. Then no stream is opened for it.
    if (!connection.destroyed) {
      this.#connect(parser, connection, tunnelClient, claims.clusterId);
    }
  }

  #connect(
    parser: _TunnelTokenParser,
    connection: TLSSocket,
    tunnelClient: TunnelClient,
    clusterId: string,
  ) {
    const { stream, cipher, decipher } = tunnelClient.openStream();
    this.activeSockets += 1;

    // A stream that has ended well has closed, too. Then what has arrived is still on its way to the client.
    stream.once("close", () => {
      if (!stream.readableEnded) {
        connection.destroy();
      }
    });
    // One that pages through a long log must not keep all others from the cluster. Who is cut off asks again, so no
    // watch falls silent. Shells wait, since they can't begin anew.
    stream.on("starved", () => {
      this.#leaveTunnel(clusterId, tunnelClient);

      if (!parser.isUpgrade) {
        connection.destroy();
      }
    });
    // Undoes the count and the pipes however the connection ended. Ending the stream tells the
    // other side.
    connection.once("close", () => {
      this.activeSockets -= 1;
      parser.unpipe(cipher);
      decipher.unpipe(connection);
      stream.end();
      // What still comes would hold up the whole tunnel.
      decipher.resume();
    });

    parser.pipe(cipher);
    decipher.pipe(connection);
  }

  /**
   * Locks are kept for as long as the proxy exists. Removing one while somebody waits for it would
   * let two make a tunnel for the same cluster.
   */
  #getLock(clusterId: string) {
    const lock = this.#locks.get(clusterId) ?? new Mutex();
    this.#locks.set(clusterId, lock);

    return lock;
  }

  async #ensureTunnel({ aud, clusterId }: ClusterTokenClaims, token: string) {
    const { getTunnelClient, getPresenceClient, agent } = this.#dependencies;
    const current = this.#clients.get(clusterId);

    const isUsable = current?.tunnelClient.open && current.tunnelClient.tunnelServer === aud;

    // An open tunnel to the relay of the token just takes over the new token. If it is held up, it
    // is left to finish its connections while a new one is made. One that is closed or leads to
    // another relay is closed at once.
    if (isUsable && !current.tunnelClient.isHeldUp) {
      current.tunnelClient.updateToken(token);
      current.presenceClient.updateToken(token);
      current.tunnelClient.reconnectNow();

      return;
    }

    if (isUsable) {
      this.#leaveTunnel(clusterId, current.tunnelClient);
    } else {
      this.closeTunnel(clusterId);
    }

    const presenceClient = getPresenceClient(aud, token, clusterId);
    const tunnelClient = getTunnelClient(aud, token, agent, () => {
      presenceClient.closeSocket();
      this.#leftTunnels.delete(tunnelClient);

      // Compares the tunnels themselves, so that the end of an old one doesn't remove its
      // successor.
      if (this.#clients.get(clusterId)?.tunnelClient === tunnelClient) {
        runInAction(() => this.#clients.delete(clusterId));
      }
    });

    try {
      await tunnelClient.openTunnel();

      if (this.#paused) {
        throw new Error("Cluster Connect is offline");
      }
    } catch (error) {
      tunnelClient.closeTunnel();

      throw error;
    }

    await presenceClient.openSocket();
    // Entered only when both are open, so nobody gets a half-made pair from the map.
    runInAction(() => this.#clients.set(clusterId, { tunnelClient, presenceClient }));
  }
}
