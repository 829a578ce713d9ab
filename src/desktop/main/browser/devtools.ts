import type { Readable, Writable } from "node:stream";
import type { ProtocolMapping } from "devtools-protocol/types/protocol-mapping.d.ts";
import type { Release } from "../../connection/services.ts";

type Commands = ProtocolMapping.Commands;
type BrowserEvents = ProtocolMapping.Events;

/** Commands to the browser, or to one of its pages, and what they tell. */
export type DevTools = {
  readonly send: <Method extends keyof Commands>(
    method: Method,
    ...parameters: Commands[Method]["paramsType"]
  ) => Promise<Commands[Method]["returnType"]>;
  readonly on: <Name extends keyof BrowserEvents>(
    name: Name,
    listener: (payload: BrowserEvents[Name][0]) => void,
  ) => Release;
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
  readonly resolve: (result: never) => void;
  readonly reject: (error: Error) => void;
};

/** Speaks the DevTools protocol over a pair of pipes, one message up to each zero byte. */
export const createDevTools = (toBrowser: Writable, fromBrowser: Readable): DevTools => {
  const waiting = new Map<number, Waiting>();
  const listeners = new Map<string, Set<(payload: never) => void>>();
  let lastId = 0;
  let hasEnded = false;

  const keyOf = (sessionId: string | undefined, name: string) => `${sessionId ?? ""} ${name}`;

  const take = ({ id, result, error, method, params, sessionId }: Incoming) => {
    if (id === undefined) {
      for (const listener of [...(listeners.get(keyOf(sessionId, method ?? "")) ?? [])]) {
        listener(params as never);
      }
      return;
    }

    const command = waiting.get(id);
    waiting.delete(id);

    if (error) {
      command?.reject(new Error(`${command.method}: ${error.message}`));
    } else {
      command?.resolve(result as never);
    }
  };

  let unfinished: Buffer[] = [];

  fromBrowser.on("data", (chunk: Buffer) => {
    let start = 0;

    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      const message = Buffer.concat([...unfinished, chunk.subarray(start, end)]);
      unfinished = [];
      start = end + 1;
      take(JSON.parse(message.toString()));
    }

    unfinished.push(chunk.subarray(start));
  });

  const end = () => {
    hasEnded = true;

    for (const { method, reject } of waiting.values()) {
      reject(new Error(`${method}: the browser has ended`));
    }

    waiting.clear();
  };

  fromBrowser.on("close", end);
  // A browser that ends breaks its pipes; that it ended is told by "close".
  fromBrowser.on("error", () => {});
  toBrowser.on("error", () => {});

  const sessionOf = (sessionId?: string): DevTools => ({
    send: (method, ...[params]) =>
      new Promise((resolve, reject) => {
        if (hasEnded) {
          throw new Error(`${method}: the browser has ended`);
        }

        lastId += 1;
        waiting.set(lastId, { method, resolve, reject });
        toBrowser.write(`${JSON.stringify({ id: lastId, method, params, sessionId })}\0`);
      }),
    on: (name, listener) => {
      const key = keyOf(sessionId, name);
      const ofKey = listeners.get(key) ?? new Set();
      listeners.set(key, ofKey.add(listener));

      return () => {
        ofKey.delete(listener);

        if (ofKey.size === 0) {
          listeners.delete(key);
        }
      };
    },
    session: sessionOf,
  });

  return sessionOf();
};
