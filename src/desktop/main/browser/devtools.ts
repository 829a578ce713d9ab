/*
 * Turns a pair of byte streams into promises and events. A command gets an id and waits in a map
 * until a message with that id comes back, while a message without an id goes to the listeners of
 * its session. The views that `session` gives share one id counter, one map and one flag for the
 * end, so an answer is matched by its id alone. Once the reading pipe closes, what still waits is
 * rejected and later commands fail at once.
 */
import type { Readable, Writable } from "node:stream";
import type { ProtocolMapping } from "devtools-protocol/types/protocol-mapping.d.ts";
import { connectionEnded } from "../../connection/peer.ts";
import { createEvents, type Events } from "../../events.ts";

type Commands = ProtocolMapping.Commands;
type BrowserEvents = ProtocolMapping.Events;
type BrowserEventPayloads = { [Name in keyof BrowserEvents]: BrowserEvents[Name][0] };

/** Commands to the browser, or to one of its pages, and what they tell. */
export type DevTools = {
  readonly send: <Method extends keyof Commands>(
    method: Method,
    ...parameters: Commands[Method]["paramsType"]
  ) => Promise<Commands[Method]["returnType"]>;
  readonly on: Events<BrowserEventPayloads>["on"];
  /** The same for the page attached under this session. */
  readonly session: (sessionId: string) => DevTools;
};

type Incoming = {
  readonly id?: number;
  readonly result?: unknown;
  readonly error?: { readonly message: string };
  readonly method?: string;
  readonly params?: unknown;
  readonly sessionId?: string;
};

type Waiting = {
  readonly method: string;
  readonly sessionId: string | undefined;
  readonly resolve: (result: never) => void;
  readonly reject: (error: Error) => void;
};

/** Speaks the DevTools protocol over a pair of pipes, one message up to each zero byte. */
export const createDevTools = (toBrowser: Writable, fromBrowser: Readable): DevTools => {
  const waiting = new Map<number, Waiting>();
  const sessions = new Map<string | undefined, Events<BrowserEventPayloads>>();
  let lastId = 0;
  let hasEnded = false;

  const rejectWaiting = (reason: string, isAffected = (_command: Waiting) => true) => {
    for (const [id, command] of waiting) {
      if (isAffected(command)) {
        waiting.delete(id);
        command.reject(connectionEnded(`${command.method}: ${reason}`));
      }
    }
  };

  const eventsOf = (sessionId: string | undefined) => {
    const events = sessions.get(sessionId) ?? createEvents<BrowserEventPayloads>();
    sessions.set(sessionId, events);

    return events;
  };

  const endSession = (ended: string) => {
    sessions.delete(ended);
    rejectWaiting("the page has gone", ({ sessionId }) => sessionId === ended);
  };

  const take = ({ id, result, error, method, params, sessionId }: Incoming) => {
    if (id === undefined) {
      // Reads the map directly instead of through `eventsOf`, so that events of a session without
      // listeners create no entry.
      sessions.get(sessionId)?.emit(method as keyof BrowserEvents, params as never);

      if (method === "Target.detachedFromTarget") {
        // The parameters name the session that ended, which need not be the one the event came on.
        // Listeners hear of it before the commands of that session are rejected.
        endSession((params as { readonly sessionId: string }).sessionId);
      }
      return;
    }

    // After its session has ended an id is no longer in the map, and a late answer to it is
    // dropped.
    const command = waiting.get(id);
    waiting.delete(id);

    if (error) {
      command?.reject(new Error(`${command.method}: ${error.message}`));
    } else {
      command?.resolve(result as never);
    }
  };

  // Bytes after the last zero byte. They stay bytes until the message is complete, so a character
  // split between two chunks is decoded whole.
  let unfinished: Buffer[] = [];

  fromBrowser.on("data", (chunk: Buffer) => {
    let start = 0;

    // In a chunk of 10 bytes with zeros at 3 and 7, the first message is what was unfinished plus
    // bytes 0 to 2, the second is bytes 4 to 6, and bytes 8 and 9 wait for the next chunk.
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      const message = Buffer.concat([...unfinished, chunk.subarray(start, end)]);
      unfinished = [];
      start = end + 1;
      take(JSON.parse(message.toString()));
    }

    unfinished.push(chunk.subarray(start));
  });

  fromBrowser.on("close", () => {
    hasEnded = true;
    rejectWaiting("the browser has ended");
  });
  // A browser that ends breaks its pipes; that it ended is told by "close".
  fromBrowser.on("error", () => {});
  toBrowser.on("error", () => {});

  const sessionOf = (sessionId?: string): DevTools => ({
    send: (method, ...[params]) =>
      new Promise((resolve, reject) => {
        // A throw in here rejects the promise, so callers need no second way to catch it.
        if (hasEnded) {
          throw connectionEnded(`${method}: the browser has ended`);
        }

        lastId += 1;
        waiting.set(lastId, { method, sessionId, resolve, reject });
        toBrowser.write(`${JSON.stringify({ id: lastId, method, params, sessionId })}\0`);
      }),
    on: (name, listener) => eventsOf(sessionId).on(name, listener),
    session: sessionOf,
  });

  return sessionOf();
};
