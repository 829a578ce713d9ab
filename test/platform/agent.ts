/*
 * Connects a cluster to the relay and answers what clients ask of it. A control socket brings the
 * ids of clients, and each id gets a socket of its own, which the multiplexer splits into streams.
 * A stream begins with a key that was encrypted for the public key sent over the control socket;
 * from then on it is decrypted into a plain duplex. An HTTP server takes that duplex as if it were
 * an incoming connection and repeats its requests to the cluster over HTTPS. Answers go back along
 * the same path.
 */
import {
  constants,
  createCipheriv,
  createDecipheriv,
  generateKeyPairSync,
  privateDecrypt,
} from "node:crypto";
import { createServer, type IncomingMessage } from "node:http";
import { Agent as HttpsAgent, request as requestByHttps } from "node:https";
import { Duplex, pipeline } from "node:stream";
import { createWebSocketStream, WebSocket } from "ws";
import { joinConnections } from "#core/utilities/main/join-connections.ts";
import { QuarnMplex, type Stream } from "#spaces/share-proxy/main/tunnels/multiplexer.ts";
import { readKubeconfig } from "../cluster/kubeconfigs.ts";

const endOfHeader = "\r\n\r\n";

/** What a stream carries, decrypted, once its key has come. */
const decrypt = (stream: Stream, privateKey: string, onConnection: (open: Duplex) => void) => {
  // The header may come in several chunks, so they are gathered until its blank line is found.
  let header = Buffer.alloc(0);

  const decryptPart = (part: string) =>
    privateDecrypt(
      { key: privateKey, padding: constants.RSA_PKCS1_OAEP_PADDING },
      Buffer.from(part, "base64"),
    );

  const readHeader = (chunk: Buffer) => {
    header = Buffer.concat([header, chunk]);
    const end = header.indexOf(endOfHeader);

    if (end < 0) {
      return;
    }

    // From here on the chunks belong to the listener added below. The pause holds them back until
    // that listener and the duplex are ready.
    stream.off("data", readHeader);
    stream.pause();
    // Key and IV are joined by a hyphen, which standard base64 does not contain, so the split is
    // unambiguous.
    const [, key = "", iv = ""] =
      /^QuarN-Enc-Key: (\S+)-(\S+)$/.exec(header.toString("latin1", 0, end)) ?? [];
    const parts = [decryptPart(key), decryptPart(iv)] as const;
    // In GCM, update gives out as many bytes as it takes in, so each chunk can be passed on at
    // once. Both objects keep their position, so chunks must go through them in order.
    const decipher = createDecipheriv("aes-256-gcm", ...parts);
    const cipher = createCipheriv("aes-256-gcm", ...parts);

    const open = new Duplex({
      read: () => stream.resume(),
      write: (plain, _encoding, callback) => {
        // Holding back the callback until the stream drains makes the writer wait, instead of
        // piling up data in memory.
        if (stream.write(cipher.update(plain))) {
          callback();
        } else {
          stream.once("drain", callback);
        }
      },
      final: (callback) => stream.end(callback),
      destroy: (error, callback) => {
        stream.end();
        callback(error);
      },
    });
    stream.on("data", (encrypted) => {
      // The other half of read above: a full duplex pauses the stream, and its next read resumes
      // it.
      if (!open.push(decipher.update(encrypted))) {
        stream.pause();
      }
    });
    stream.on("end", () => open.push(null));
    stream.on("close", () => open.destroy());
    // The first request may share a chunk with the header. If the blank line starts at 100, what
    // follows from 104 on is put back to be decrypted.
    stream.unshift(header.subarray(end + endOfHeader.length));
    onConnection(open);
    stream.resume();
  };

  // An error event without a listener would be thrown and end the process.
  stream.on("error", () => {});
  stream.on("data", readHeader);
};

/** Asks the cluster what it is asked, with its own credentials in the place of the space's token. */
const createForwarder = (kubeconfig: string) => {
  const { server: address, login } = readKubeconfig(kubeconfig);
  const agent = new HttpsAgent({ ...login, keepAlive: true });

  const ask = (request: IncomingMessage) => {
    const { authorization: _, ...headers } = request.headers;

    return requestByHttps(new URL(request.url ?? "/", address), {
      ...(request.method && { method: request.method }),
      headers,
      agent,
    });
  };

  const server = createServer((request, response) => {
    const asked = ask(request);
    asked.on("response", (answer) => {
      response.writeHead(answer.statusCode ?? 502, answer.statusMessage, answer.headers);
      // Node would otherwise hold the head back until the first piece of the body, and a watch may
      // have none for a long time.
      response.flushHeaders();
      pipeline(answer, response, () => {});
    });
    asked.on("error", () => response.destroy());
    // A client that gives up on a watch ends it at the cluster too.
    response.on("close", () => asked.destroy());
    request.pipe(asked);
  });
  // Zero switches these limits off, since watches and followed logs stay open for as long as the
  // client wants.
  server.requestTimeout = 0;
  server.timeout = 0;
  server.keepAliveTimeout = 0;

  // For an upgrade Node gives the bare connection and no response object, so the head of the
  // answer is written by hand.
  server.on("upgrade", (request, connection, head) => {
    const asked = ask(request);
    const sendHead = ({ statusCode, statusMessage, rawHeaders }: IncomingMessage) => {
      // The raw headers are a flat list of names and values in turn: ["Upgrade", "websocket"]
      // becomes "Upgrade: websocket". Repeated headers and their spelling are kept.
      const lines = rawHeaders.flatMap((name, index) =>
        index % 2 === 0 ? [`${name}: ${rawHeaders[index + 1]}`] : [],
      );
      connection.write([`HTTP/1.1 ${statusCode} ${statusMessage}`, ...lines, "", ""].join("\r\n"));
    };
    // Either side may have sent bytes right behind its head. They are written before the two
    // connections are joined, so that they stay in front of what follows.
    asked.on("upgrade", (answer, other, firstBytes) => {
      sendHead(answer);
      connection.write(firstBytes);
      other.write(head);
      joinConnections(connection, other);
    });
    // A cluster that refuses the upgrade answers in the ordinary way, and the client gets to see
    // that answer.
    asked.on("response", (answer) => {
      sendHead(answer);
      answer.pipe(connection);
    });
    asked.on("error", () => connection.destroy());
    asked.end();
  });

  return {
    // The server listens on no port. Emitting the event makes it read HTTP from whatever duplex it
    // is given.
    accept: (connection: Duplex) => server.emit("connection", connection),
    end: () => agent.destroy(),
  };
};

/** Keeps a cluster reachable through the relay, in the place of the agent that would run in it. */
export const startAgent = ({
  getRelay,
  secret,
  kubeconfig,
}: {
  /** Where the relay is now. */
  readonly getRelay: () => string;
  readonly secret: string;
  /** The administrator's, by which the agent asks. */
  readonly kubeconfig: string;
}) => {
  const { privateKey, publicKey } = generateKeyPairSync("rsa", {
    modulusLength: 2048,
    publicKeyEncoding: { type: "spki", format: "pem" },
    privateKeyEncoding: { type: "pkcs8", format: "pem" },
  });
  const forwarder = createForwarder(kubeconfig);
  // Holds the control socket and the clients' sockets alike, so that stop can end them all.
  const open = new Set<WebSocket>();
  let isStopped = false;

  const connect = (query = "") => {
    const socket = new WebSocket(`${getRelay().replace("http", "ws")}/agent/connect${query}`, {
      headers: { authorization: `Bearer ${secret}` },
      perMessageDeflate: false,
    });
    open.add(socket);
    socket.on("close", () => open.delete(socket));
    // A failed connection also emits close, and that is what stayConnected waits for.
    socket.on("error", () => {});

    return socket;
  };

  const serveClient = async (id: string) => {
    const socket = connect(`?client=${id}`);
    // In object mode each message stays a chunk of its own, and the mark counts messages: reading
    // pauses at four of them.
    const link = createWebSocketStream(socket, {
      readableObjectMode: true,
      readableHighWaterMark: 4,
    });
    link.on("error", () => {});
    const multiplexer = new QuarnMplex((stream) => decrypt(stream, privateKey, forwarder.accept));
    // A container that reads slowly holds up nobody else.
    multiplexer.mostWaiting = Number.POSITIVE_INFINITY;
    multiplexer.on("error", () => socket.terminate());
    link.pipe(multiplexer).pipe(link);
  };

  const stayConnected = async () => {
    // Connects again 200 ms after the control socket has closed, whether it was ever open or not.
    while (!isStopped) {
      const control = connect();
      control.on("open", () => control.send(publicKey));
      control.on("message", (id) => serveClient(String(id)));
      await new Promise((resolve) => control.on("close", resolve));
      await new Promise((resolve) => setTimeout(resolve, 200));
    }
  };
  void stayConnected();

  return {
    stop: () => {
      // Terminating the control socket wakes the loop in stayConnected, which would connect again
      // without this flag.
      isStopped = true;

      for (const socket of open) {
        socket.terminate();
      }

      forwarder.end();
    },
  };
};
