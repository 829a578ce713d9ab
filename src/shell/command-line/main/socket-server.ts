import { once } from "node:events";
import { lstatSync, rmSync } from "node:fs";
import { chmod, lstat, mkdir, mkdtempDisposable, rename } from "node:fs/promises";
import { createServer, get, type RequestListener, type Server } from "node:http";
import { dirname, join } from "node:path";
import { type WebSocket, WebSocketServer } from "ws";
import { runCommandPath } from "../protocol.ts";

const timeToAnswer = 1_000;
const timeBetweenPings = 5_000;

/** Whether another application listens there. What one that has died left behind is no obstacle. */
const isInUse = (socketPath: string) =>
  new Promise<boolean>((resolve) => {
    const signal = AbortSignal.timeout(timeToAnswer);
    get({ socketPath, path: "/", signal }, (response) => {
      response.resume();
      resolve(true);
    }).on("error", () => resolve(false));
  });

/** Gives what removes the socket's file, unless another application has put its own there since. */
const listen = async (server: Server, socketPath: string) => {
  if (process.platform === "win32") {
    await once(server.listen(socketPath), "listening");

    return () => {};
  }

  const folder = dirname(socketPath);
  await mkdir(folder, { recursive: true, mode: 0o700 });

  // What the commands write gives access to the user's clusters. Nobody else can reach into this folder.
  await using ownFolder = await mkdtempDisposable(join(folder, "cli-"));
  const unfinished = join(ownFolder.path, "s");
  await once(server.listen(unfinished), "listening");
  await chmod(unfinished, 0o600);
  const { ino } = await lstat(unfinished);
  await rename(unfinished, socketPath);

  return () => {
    if (lstatSync(socketPath, { throwIfNoEntry: false })?.ino === ino) {
      rmSync(socketPath);
    }
  };
};

/** Ends the connections whose other side no longer answers. */
const watchConnections = (connections: ReadonlySet<WebSocket>) => {
  const silent = new WeakSet<WebSocket>();

  const timer = setInterval(() => {
    for (const connection of connections) {
      if (silent.has(connection)) {
        connection.terminate();
      } else {
        silent.add(connection);
        connection.once("pong", () => silent.delete(connection));
        connection.ping();
      }
    }
  }, timeBetweenPings);

  return () => clearInterval(timer);
};

/** Serves the command-line client and other programs of the user. Gives what ends it. */
export const startSocketServer = async (
  socketPath: string,
  onRequest: RequestListener,
  onRun: (connection: WebSocket) => void,
): Promise<() => void> => {
  if (await isInUse(socketPath)) {
    throw new Error(`Another application listens on ${socketPath}`);
  }

  const webSockets = new WebSocketServer({ noServer: true });
  const server = createServer(onRequest).on("upgrade", (request, socket, head) => {
    if (request.url === runCommandPath) {
      webSockets.handleUpgrade(request, socket, head, onRun);
    } else {
      socket.destroy();
    }
  });

  const removeFile = await listen(server, socketPath);
  const stopWatching = watchConnections(webSockets.clients);

  return () => {
    stopWatching();
    removeFile();

    for (const connection of webSockets.clients) {
      connection.terminate();
    }

    server.close();
    server.closeAllConnections();
  };
};
