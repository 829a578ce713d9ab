import { createHash } from "node:crypto";
import { once } from "node:events";
import { chmodSync, mkdirSync, rmSync } from "node:fs";
import { connect, createServer, type Socket } from "node:net";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { tryLock } from "./file-lock.ts";
import { reachFolder } from "./reach-folder.ts";

/** How the application was started. */
export type Start = { readonly arguments: readonly string[]; readonly workingFolder: string };

const addressIn = (userData: string, resources: DisposableStack) =>
  process.platform === "win32"
    ? `\\\\.\\pipe\\${createHash("sha256").update(userData).digest("hex")}`
    : join(reachFolder(userData, resources), "instance.socket");

/** Gives nothing for what is not whole, because its sender died, or not from a start. */
const parseStart = (message: string): Start | undefined => {
  try {
    return JSON.parse(message);
  } catch {
    return undefined;
  }
};

const hear = (socket: Socket, onLaterStart: (start: Start) => void, isEnding: () => boolean) => {
  let message = "";
  socket.setEncoding("utf8");
  socket.on("data", (part) => {
    message += part;
  });
  socket.on("end", () => {
    const start = parseStart(message);

    if (!start) {
      socket.destroy();
    } else if (isEnding()) {
      socket.end("ending");
    } else {
      onLaterStart(start);
      socket.end("received");
    }
  });
  // A sender that is gone needs no answer.
  socket.on("error", () => {});
};

const listen = async (path: string, hearStart: (socket: Socket) => void) => {
  const server = createServer({ allowHalfOpen: true }, hearStart);
  const isFile = process.platform !== "win32";

  if (isFile) {
    rmSync(path, { force: true });
  }

  await once(server.listen(path), "listening");
  server.unref();

  if (isFile) {
    chmodSync(path, 0o600);
  }

  return server;
};

/** Hands this start to the first one, and gives what that answers. */
const tell = async (path: string, start: Start, signal: AbortSignal) => {
  const socket = connect({ path, signal });
  socket.end(JSON.stringify(start));

  try {
    return await text(socket);
  } catch {
    // It does not listen yet, has just ended, or hangs.
    return "";
  }
};

/** The first one answers nothing while it loads, which takes its time on a busy machine. */
const patience = 15_000;

/**
 * Makes this process the only one of its user-data folder, until it ends or calls the answered
 * function. Answers undefined when another one is, which has then received this start. Rejects when
 * that one hangs. While this process is ending, later starts wait to take its place.
 */
export const becomeSingleInstance = async (
  userData: string,
  start: Start,
  onLaterStart: (start: Start) => void,
  isEnding = () => false,
): Promise<(() => void) | undefined> => {
  mkdirSync(userData, { recursive: true, mode: 0o700 });
  using resources = new DisposableStack();
  const address = addressIn(userData, resources);
  let signal = AbortSignal.timeout(patience);

  while (!signal.aborted) {
    const unlock = tryLock(join(userData, "instance.lock"));

    if (unlock) {
      resources.defer(unlock);
      const server = await listen(address, (socket) => hear(socket, onLaterStart, isEnding));
      resources.defer(() => server.close());
      const held = resources.move();

      return () => held.dispose();
    }

    const answer = await tell(address, start, signal);

    if (answer === "received") {
      return undefined;
    }

    if (answer === "ending") {
      signal = AbortSignal.timeout(patience);
    }

    await setTimeout(20);
  }

  throw new Error("The application is already running, but it does not answer");
};
