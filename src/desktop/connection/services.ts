/*
 * Keeps, by name, what one process offers to its peers: listeners for messages and handlers for
 * requests and streams. The registering functions hand back a release, while a peer passes
 * incoming frames to `tell`, `answer` and `open`. Handlers are looked up when a frame arrives, so
 * one has to be registered before the first request or stream that names it.
 */
import { createEvents, type Release } from "../events.ts";

type MessageListener<Sender> = (message: unknown, sender: Sender) => void;
export type RequestHandler<Sender> = (
  request: unknown,
  sender: Sender,
  untilSenderGoes?: AbortSignal,
) => unknown;
type StreamHandler<Sender> = (
  request: unknown,
  sender: Sender,
  signal: AbortSignal,
) => AsyncIterable<unknown>;

/** The services of one process for the others, by name. All peers of a process share one. */
export type Services<Sender> = {
  /** Every listener of a name is told each message once. */
  readonly onMessage: (name: string, listener: MessageListener<Sender>) => Release;
  /** A name has one handler at a time; a second one throws. */
  readonly onRequest: (name: string, handler: RequestHandler<Sender>) => Release;
  readonly onStream: (name: string, handler: StreamHandler<Sender>) => Release;

  readonly tell: (name: string, message: unknown, sender: Sender) => void;
  readonly answer: (
    name: string,
    request: unknown,
    sender: Sender,
    untilSenderGoes?: AbortSignal,
  ) => Promise<unknown>;
  readonly open: (
    name: string,
    request: unknown,
    sender: Sender,
    signal: AbortSignal,
  ) => AsyncIterable<unknown>;
};

export const createServices = <Sender>(): Services<Sender> => {
  const messages = createEvents<Record<string, readonly [message: unknown, sender: Sender]>>();
  const requestHandlers = new Map<string, RequestHandler<Sender>>();
  const streamHandlers = new Map<string, StreamHandler<Sender>>();

  const setOnce = <Handler>(handlers: Map<string, Handler>, name: string, handler: Handler) => {
    if (handlers.has(name)) {
      throw new Error(`Tried to handle "${name}" twice`);
    }

    handlers.set(name, handler);

    // Deletes only its own handler. Once A is released and B has taken the name, calling A's
    // release again leaves B in place.
    return () => {
      if (handlers.get(name) === handler) {
        handlers.delete(name);
      }
    };
  };

  const handlerOf = <Handler>(handlers: Map<string, Handler>, name: string) => {
    const handler = handlers.get(name);

    if (!handler) {
      throw new Error(`Nobody handles "${name}"`);
    }

    return handler;
  };

  return {
    onMessage: (name, listener) =>
      messages.on(name, ([message, sender]) => listener(message, sender)),
    onRequest: (name, handler) => setOnce(requestHandlers, name, handler),
    onStream: (name, handler) => setOnce(streamHandlers, name, handler),

    tell: (name, message, sender) => messages.emit(name, [message, sender]),
    // Being async, this turns a missing handler or one that throws at once into a rejection, which
    // the peer sends back as a failure.
    answer: async (name, request, sender, untilSenderGoes) =>
      handlerOf(requestHandlers, name)(request, sender, untilSenderGoes),
    // Throws at once when nobody handles the name; the peer calls it inside its `try`, so this too
    // reaches the other side as a failure.
    open: (name, request, sender, signal) =>
      handlerOf(streamHandlers, name)(request, sender, signal),
  };
};
