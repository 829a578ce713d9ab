/*
 * Runs an HTTP and WebSocket server on the loopback address that pairs a user's socket with one
 * that an agent opens for it. The agent first opens a control socket with its cluster's secret and
 * sends its public key, which users can fetch over HTTP with a signed token. For a tunnel, the
 * relay sends an id over the control socket, and the agent dials again with that id to be piped to
 * the waiting user. Secrets and the signing key outlast a cut and a new listen. Await listen
 * before making tokens, since it sets the address written into them.
 */
import { generateKeyPairSync, randomUUID, sign, verify } from "node:crypto";
import { once } from "node:events";
import { createServer, type IncomingMessage } from "node:http";
import type { AddressInfo } from "node:net";
import { createWebSocketStream, type WebSocket, WebSocketServer } from "ws";
import type { Person } from "./people.ts";

type Claims = {
  readonly aud: string;
  readonly clusterId: string;
  readonly sub: string;
  readonly exp: number;
};

type Agent = { readonly control: WebSocket; readonly publicKey: string };

/**
 * Gives one part of a token: JSON in base64url, which contains no dot, so that readToken can split
 * at the dots.
 */
const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString("base64url");

const readBearer = ({ headers }: IncomingMessage) =>
  headers.authorization?.replace(/^Bearer /, "") ?? "";

/** Each chunk is a message. */
const toStream = (socket: WebSocket) =>
  createWebSocketStream(socket, { readableObjectMode: true, readableHighWaterMark: 4 }).on(
    "error",
    () => {},
  );

/**
 * Joins users with the agents in shared clusters. It hands on what they send, and can't read it. It can be cut off,
 * come back and move.
 */
export const createRelay = () => {
  // Each relay signs with a key pair of its own, so a token from another relay fails in readToken.
  const { privateKey, publicKey } = generateKeyPairSync("rsa", { modulusLength: 2048 });
  const secrets = new Map<string, string>();
  const agents = new Map<string, Agent>();
  const waitingClients = new Map<string, WebSocket>();
  const present = new Map<WebSocket, Claims>();
  // Without a server of its own it outlives each one that listen makes, and gets its connections
  // through handleUpgrade.
  const sockets = new WebSocketServer({ noServer: true, perMessageDeflate: false });
  const state = {
    /** Of tokens, in seconds. */
    lifetime: 300,
    /** How often a user connected to a cluster. */
    tunnels: 0,
  };
  let address = "";
  let server = createServer();

  // Checks the signature over the encoded text, and parses the payload only after that. Without a
  // bearer header all three parts are empty, verification fails and the result is undefined.
  const readToken = (request: IncomingMessage): Claims | undefined => {
    const [header, payload = "", signature = ""] = readBearer(request).split(".");
    const signed = Buffer.from(`${header}.${payload}`);

    if (!verify("RSA-SHA256", signed, publicKey, Buffer.from(signature, "base64url"))) {
      return undefined;
    }

    const claims: Claims = JSON.parse(Buffer.from(payload, "base64url").toString());

    // The claim is in seconds and the clock in milliseconds. A token with exp 1000 is refused from
    // 1,000,000 ms on.
    return claims.exp * 1_000 > Date.now() ? claims : undefined;
  };

  // Sends the whole list to each presence socket of the cluster. A user with two sockets is listed
  // twice.
  const tellPresence = (clusterId: string) => {
    const atCluster = [...present].filter(([, claims]) => claims.clusterId === clusterId);
    const userIds = atCluster.map(([, { sub }]) => sub);

    for (const [socket] of atCluster) {
      socket.send(JSON.stringify({ presence: { userIds } }));
    }
  };

  const acceptClient = (path: string, socket: WebSocket, claims: Claims) => {
    const { clusterId } = claims;

    if (path === "/client/presence") {
      present.set(socket, claims);
      socket.on("close", () => {
        // Removed before the others are told, so that the list no longer names this socket's user.
        present.delete(socket);
        tellPresence(clusterId);
      });
      tellPresence(clusterId);
    } else {
      state.tunnels += 1;
      const id = randomUUID();
      // Must be stored before the id goes out, as acceptAgent looks the client up by it.
      waitingClients.set(id, socket);
      // Nothing is read before there is somebody to read it.
      socket.pause();
      agents.get(clusterId)?.control.send(id);
    }
  };

  const acceptAgent = (url: URL, socket: WebSocket, clusterId: string) => {
    const client = waitingClients.get(url.searchParams.get("client") ?? "");

    if (client) {
      client.resume();
      const stream = toStream(client);
      // The inner pipe returns the agent's stream, so the second call carries the agent's answers
      // back to the user.
      stream.pipe(toStream(socket)).pipe(stream);
      client.on("close", () => socket.close());
      socket.on("close", () => client.close());
    } else {
      socket.once("message", (key) => {
        const agent = { control: socket, publicKey: String(key) };
        agents.set(clusterId, agent);
        // An agent that connects again replaces the entry. The comparison keeps a late close of
        // the old socket from deleting the new one.
        socket.on("close", () => agents.get(clusterId) === agent && agents.delete(clusterId));
      });
    }
  };

  const listen = async (port = 0) => {
    server = createServer((request, response) => {
      const claims = readToken(request);
      const key = agents.get(claims?.clusterId ?? "")?.publicKey;

      if (claims && key) {
        response.end(key);
      } else {
        response
          .writeHead(claims ? 503 : 401, { "content-type": "application/json" })
          .end(JSON.stringify({ message: claims ? "The agent isn't connected" : "Unauthorized" }));
      }
    });
    server.on("upgrade", (request, connection, head) => {
      const url = new URL(request.url ?? "/", address);
      const claims = url.pathname.startsWith("/client/") ? readToken(request) : undefined;
      // Entries are pairs of cluster and secret, so the search goes by the secret and yields the
      // cluster's id.
      const [clusterId] =
        [...secrets].find(
          ([, secret]) => url.pathname === "/agent/connect" && secret === readBearer(request),
        ) ?? [];

      if (!claims && !clusterId) {
        connection.end("HTTP/1.1 401 Unauthorized\r\n\r\n");

        return;
      }

      sockets.handleUpgrade(request, connection, head, (socket) =>
        claims
          ? acceptClient(url.pathname, socket, claims)
          : acceptAgent(url, socket, clusterId as string),
      );
    });
    await once(server.listen(port, "127.0.0.1"), "listening");
    // Port 0 lets the system choose, so the address is known only once the server listens. Passing
    // the former port keeps the address, another one moves the relay.
    address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  };

  const cut = async () => {
    // Upgraded sockets aren't closed by closeAllConnections, so they are ended here first.
    for (const socket of sockets.clients) {
      socket.terminate();
    }

    server.closeAllConnections();
    server.close();
    await once(server, "close");
  };

  return {
    state,
    getAddress: () => address,
    listen,
    cut,

    /** The secret by which the agent of a cluster is known. */
    getSecret: (clusterId: string): string => {
      const secret = secrets.get(clusterId) ?? randomUUID();
      secrets.set(clusterId, secret);

      return secret;
    },

    // Closing the control socket also drops the agent's entry, through its close listener. A later
    // getSecret makes a new secret.
    forget: (clusterId: string) => {
      secrets.delete(clusterId);
      agents.get(clusterId)?.control.close();
    },

    createToken: (clusterId: string, user: Pick<Person, "id">): string => {
      const exp = Math.floor(Date.now() / 1_000) + state.lifetime;
      const signed = `${encode({ alg: "RS256", typ: "JWT" })}.${encode({ aud: address, clusterId, sub: user.id, exp })}`;

      return `${signed}.${sign("RSA-SHA256", Buffer.from(signed), privateKey).toString("base64url")}`;
    },
  };
};

export type Relay = Awaited<ReturnType<typeof createRelay>>;
