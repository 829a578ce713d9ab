import { once } from "node:events";
import { lstatSync, rmSync } from "node:fs";
import { chmod, lstat, mkdir, mkdtempDisposable, rename } from "node:fs/promises";
import { createServer, get, type RequestListener, type Server } from "node:http";
import { connect } from "node:net";
import { basename, dirname, join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { type WebSocket, WebSocketServer } from "ws";
import { reachFolder } from "#desktop/main/system/reach-folder.ts";
import { runCommandPath } from "../protocol.ts";

const timeToAnswer = 1_000;
const timeBetweenPings = 5_000;

const isWindows = process.platform === "win32";

/** A path that is short enough to connect with. */
const getShortPath = (socketPath: string, resources: DisposableStack) =>
  isWindows ? socketPath : join(reachFolder(dirname(socketPath), resources), basename(socketPath));

/** Whether another application answers there. What one that has died left behind is no obstacle. */
const isInUse = (socketPath: string) =>
  new Promise<boolean>((resolve) => {
    const signal = AbortSignal.timeout(timeToAnswer);
    get({ socketPath, path: "/", signal }, (response) => {
      response.resume();
      resolve(true);
    }).on("error", () => resolve(false));
  });

/** Resolves when the other side closes the connection. Tells whether there was one. */
const stayConnected = (path: string, signal: AbortSignal) =>
  new Promise<boolean>((resolve) => {
    const socket = connect({ path, signal });
    let wasConnected = false;
    socket.on("connect", () => {
      wasConnected = true;
    });
    socket.on("error", () => {});
    socket.on("close", () => resolve(wasConnected));
  });

/** Waits until no application listens there any more, also none that is too busy to answer. */
export const waitUntilFree = async (socketPath: string, signal: AbortSignal): Promise<void> => {
  using resources = new DisposableStack();
  const path = getShortPath(socketPath, resources);

  while (await stayConnected(path, signal)) {
    // Of several that wait, one comes first.
    await setTimeout(500 + Math.random() * 1_000, undefined, { signal }).catch(() => {});
  }
};

/** Gives what removes the socket's file, unless another application has put its own there since. */
const listen = async (server: Server, socketPath: string, shortPath: string) => {
  if (isWindows) {
    await once(server.listen(socketPath), "listening");

    return () => {};
  }

  // What the commands write gives access to the user's clusters. Nobody else can reach into this folder.
  await using ownFolder = await mkdtempDisposable(join(dirname(shortPath), "cli-"));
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

/**
 * Serves the command-line client and other programs of the user. Gives what ends it, or nothing when another
 * application does so already.
 */
export const startSocketServer = async (
  socketPath: string,
  onRequest: RequestListener,
  onRun: (connection: WebSocket) => void,
): Promise<(() => void) | undefined> => {
  if (!isWindows) {
    await mkdir(dirname(socketPath), { recursive: true, mode: 0o700 });
  }

  using resources = new DisposableStack();
  const shortPath = getShortPath(socketPath, resources);

  if (await isInUse(shortPath)) {
    return undefined;
  }

  const webSockets = new WebSocketServer({ noServer: true });
  const server = createServer(onRequest).on("upgrade", (request, socket, head) => {
    if (request.url === runCommandPath) {
      webSockets.handleUpgrade(request, socket, head, onRun);
    } else {
      socket.destroy();
    }
  });

  const removeFile = await listen(server, socketPath, shortPath);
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
