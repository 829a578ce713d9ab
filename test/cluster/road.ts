/*
 * Stands between clients and a cluster as a plain HTTP server that forwards each request over
 * HTTPS. An ordinary request is recorded, then either answered from the queue that `answerNext`
 * fills or passed on, and a successful watch is also kept in a set while it is open. Upgraded
 * connections take a path of their own and are tied together socket to socket. The returned
 * functions work on this shared state to inject answers, cut watches or take the whole road down.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { Agent, request as forward } from "node:https";
import type { AddressInfo, Socket } from "node:net";
import { pipeline } from "node:stream";
import { buffer } from "node:stream/consumers";
import { chunk } from "es-toolkit";
import { readKubeconfig } from "./kubeconfigs.ts";

export type SeenRequest = {
  readonly method: string;
  /** With its query. */
  readonly path: string;
  /**
   * As the client sent them, before `host` and `connection` are taken out.
   */
  readonly headers: IncomingMessage["headers"];
  readonly body: string;
};

/** A watch that is open now. */
export type OpenWatch = {
  readonly path: string;
  /** Puts something between the cluster's own events: an error, a broken line, half a character. */
  readonly write: (text: string | Buffer) => void;
  /** Keeps the connection, and lets nothing through any more. */
  readonly silence: () => void;
  readonly cut: () => void;
};

type Answer = { readonly code: number; readonly body: string };

/**
 * A road to a cluster, over plain HTTP. Who shows no token passes as the administrator. It remembers who
 * passed, and things go wrong on it when a test says so.
 */
export const startRoad = async (kubeconfig: string) => {
  const { server: cluster, login } = readKubeconfig(kubeconfig);
  const ofAdministrator = new Agent({ ...login, keepAlive: true });
  // The client certificate belongs to the connection, so requests with a token need an agent that
  // shows none. Otherwise the administrator's certificate would travel beside the user's token.
  const ofUsers = new Agent({ ca: login.ca, keepAlive: true });
  const requests: SeenRequest[] = [];
  const watches = new Set<OpenWatch>();
  // `closeAllConnections` doesn't reach sockets that were upgraded, so `goDown` needs its own list
  // of them.
  const upgraded = new Set<Socket>();
  const answers: { readonly path: string | RegExp; readonly answer: Answer }[] = [];
  let isDown = false;

  // Takes the oldest matching answer out of the queue, so each serves one request. A string is
  // read as a pattern too and may match anywhere: `/pods` also fits `/pods/web?x=1`.
  const takeAnswer = (path: string) => {
    const index = answers.findIndex((one) => path.match(one.path));

    return index < 0 ? undefined : answers.splice(index, 1)[0]?.answer;
  };

  const follow = (path: string, source: IncomingMessage, response: ServerResponse) => {
    const watch: OpenWatch = {
      path,
      write: (text) => response.write(text),
      silence: () => {
        source.removeAllListeners("data");
        // Reads on and discards what arrives. The `end` listener stays, so the client still
        // notices when the cluster ends the watch.
        source.resume();
      },
      cut: () => response.destroy(),
    };
    watches.add(watch);
    response.once("close", () => watches.delete(watch));
    source.on("data", (chunk) => response.write(chunk));
    source.on("end", () => response.end());
  };

  const pass = async (request: IncomingMessage, response: ServerResponse) => {
    const { method = "GET", url: path = "/", headers } = request;
    // The body is read completely before anything is sent on, as it has to be both recorded and
    // forwarded.
    const body = await buffer(request);
    requests.push({ method, path, headers, body: body.toString() });
    const answer = takeAnswer(path);

    if (answer) {
      response.writeHead(answer.code, { "content-type": "application/json" }).end(answer.body);

      return;
    }

    // Both headers concern only the connection between client and road. Node sets its own for the
    // one to the cluster.
    const { host: _, connection: __, ...passedHeaders } = headers;
    const passed = forward(
      new URL(path, cluster),
      {
        agent: headers.authorization ? ofUsers : ofAdministrator,
        method,
        headers: passedHeaders,
      },
      (source) => {
        response.writeHead(source.statusCode ?? 0, source.headers);
        // A watch may have no event for a long time. Without this, its client would wait for the
        // headers until the first one.
        response.flushHeaders();

        // Matches `?watch=1` and `?limit=5&watch=true`, but not `?watch=10`. A refused watch is an
        // ordinary answer.
        if (/[?&]watch=(?:1|true)(?:&|$)/.test(path) && source.statusCode === 200) {
          follow(path, source, response);
        } else {
          source.pipe(response);
        }
      },
    );
    passed.on("error", () => response.destroy());
    // When a client leaves a watch, the request to the cluster ends with it.
    response.once("close", () => passed.destroy());
    passed.end(body);
  };

  const server = createServer((request, response) => {
    pass(request, response).catch(() => response.destroy());
  });
  server.on("upgrade", (request: IncomingMessage, socket: Socket, head) => {
    // `connection` stays here, unlike above, because it announces the upgrade.
    const { host: _, ...headers } = request.headers;
    const passed = forward(new URL(request.url ?? "/", cluster), {
      agent: headers.authorization ? ofUsers : ofAdministrator,
      headers,
    });
    passed.on("upgrade", ({ rawHeaders }, other) => {
      // `rawHeaders` alternates names and values, so pairs give lines such as `Upgrade:
      // websocket`. The two empty strings below produce the blank line that ends the headers.
      const lines = chunk(rawHeaders, 2).map((header) => header.join(": "));
      socket.write(["HTTP/1.1 101 Switching Protocols", ...lines, "", ""].join("\r\n"));
      upgraded.add(socket);
      pipeline(socket, other, socket, () => upgraded.delete(socket));
      // Bytes that the client sent right behind its request and that Node has read already.
      other.write(head);
    });
    // An ordinary response means that the cluster refused to upgrade.
    passed.on("response", () => socket.destroy());
    passed.on("error", () => socket.destroy());
    passed.end();
  });
  server.on("connection", (socket) => {
    // The server keeps listening while it is down, so the port is still the same after `comeBack`.
    if (isDown) {
      socket.destroy();
    }
  });
  await once(server.listen(0, "127.0.0.1"), "listening");

  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    /** All requests so far. */
    requests: requests as readonly SeenRequest[],
    getWatches: (): readonly OpenWatch[] => [...watches],
    /** Answers the next request for a path in the cluster's place, for example with 410. */
    answerNext: (path: string | RegExp, code: number, body?: string) => {
      answers.push({
        path,
        answer: {
          code,
          body:
            body ??
            JSON.stringify({
              kind: "Status",
              apiVersion: "v1",
              metadata: {},
              status: "Failure",
              message: `refused with ${code}`,
              code,
            }),
        },
      });
    },
    /** Ends all connections and takes no new ones, until `comeBack`. */
    goDown: () => {
      isDown = true;
      server.closeAllConnections();

      for (const socket of upgraded) {
        socket.destroy();
      }
    },
    comeBack: () => {
      isDown = false;
    },
    stop: async () => {
      server.closeAllConnections();
      server.close();
      ofAdministrator.destroy();
      ofUsers.destroy();
    },
  };
};
