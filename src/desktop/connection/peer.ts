import { decode, encode } from "./codec.ts";
import type { Services } from "./services.ts";

/** The other end of a connection. */
export type Peer = {
  readonly send: (name: string, message?: unknown) => void;
  /** Sends what `encodeMessage` gave, so that a message to many is encoded once. */
  readonly sendEncoded: (message: Uint8Array<ArrayBuffer>) => void;
  /** Rejects with the other side's error, or when the connection ends first. */
  readonly request: (name: string, request?: unknown) => Promise<unknown>;
  /**
   * What the other side's handler yields. It starts when the reading starts, runs a few values
   * ahead, and is stopped when the reading stops, also while it waits for a value:
   *
   *     for await (const line of peer.stream("pod-logs", pod)) { … }
   */
  readonly stream: (name: string, request?: unknown) => AsyncIterable<unknown>;
};

/** What the transport tells a peer. */
export type PeerTransport = {
  readonly receive: (bytes: Uint8Array) => void;
  readonly end: () => void;
};

type Frame =
  | readonly ["message", name: string, message: unknown]
  | readonly ["request", id: number, name: string, request: unknown]
  | readonly ["answer", id: number, value: unknown]
  | readonly ["failure", id: number, error: unknown]
  | readonly ["open", id: number, name: string, request: unknown]
  | readonly ["value", id: number, value: unknown]
  | readonly ["more", id: number, count: number]
  | readonly ["stop", id: number];

export const encodeMessage = (name: string, message?: unknown): Uint8Array<ArrayBuffer> =>
  encode(["message", name, message] satisfies Frame);

type Waiting = {
  readonly resolve: (value: unknown) => void;
  readonly reject: (error: unknown) => void;
};

type Reading = {
  readonly arrived: unknown[];
  state: "open" | "done" | { readonly error: unknown };
  wake: () => void;
};

type Writing = { readonly stopping: AbortController; allowed: number; wake: () => void };

/** How many values of a stream may be under way, so that its speed does not hang on the round trip. */
const valuesAhead = 16;

const endOfConnection = "ConnectionEnded";

/** The error of whatever waits for the other side when that has gone. */
export const connectionEnded = (message = "The connection ended") =>
  Object.assign(new Error(message), { name: endOfConnection });

export const isConnectionEnded = (error: unknown): boolean =>
  (error as Error | undefined)?.name === endOfConnection;

/** For `catch`, where the end of the connection is no failure: `request.catch(unlessConnectionEnded)`. */
export const unlessConnectionEnded = (error: unknown): undefined => {
  if (!isConnectionEnded(error)) {
    throw error;
  }
};

/** Speaks with the other end of a connection, given the way to hand bytes over to it. */
export const createPeer = <Sender>(options: {
  readonly services: Services<Sender>;
  readonly sender: () => Sender;
  readonly transmit: (bytes: Uint8Array<ArrayBuffer>) => void;
}): Peer & PeerTransport => {
  const { services, sender, transmit } = options;
  const requests = new Map<number, Waiting>();
  const readings = new Map<number, Reading>();
  const writings = new Map<number, Writing>();
  let lastId = 0;
  let hasEnded = false;

  const sendEncoded = (bytes: Uint8Array<ArrayBuffer>) => {
    if (!hasEnded) {
      transmit(bytes);
    }
  };

  const post = (frame: Frame) => sendEncoded(encode(frame));

  const postFailure = (id: number, error: unknown) => {
    try {
      post(["failure", id, error]);
    } catch {
      // Errors can carry anything with them, also what cannot cross.
      post(["failure", id, new Error(String(error))]);
    }
  };

  const answerRequest = async (id: number, name: string, request: unknown) => {
    try {
      post(["answer", id, await services.answer(name, request, sender())]);
    } catch (error) {
      postFailure(id, error);
    }
  };

  const writeStream = async (id: number, name: string, request: unknown) => {
    const writing: Writing = {
      stopping: new AbortController(),
      allowed: valuesAhead,
      wake: () => {},
    };
    const { signal } = writing.stopping;
    writings.set(id, writing);

    try {
      for await (const value of services.open(name, request, sender(), signal)) {
        if (signal.aborted) {
          return;
        }

        post(["value", id, value]);
        writing.allowed -= 1;

        if (writing.allowed === 0) {
          await new Promise<void>((resolve) => {
            writing.wake = resolve;
          });
        }
      }

      post(["answer", id, undefined]);
    } catch (error) {
      postFailure(id, error);
    } finally {
      writings.delete(id);
    }
  };

  const readStream = (name: string, request: unknown): AsyncIterator<unknown> => {
    lastId += 1;
    const id = lastId;
    const reading: Reading = { arrived: [], state: "open", wake: () => {} };
    let taken = 0;

    if (hasEnded) {
      reading.state = { error: connectionEnded() };
    } else {
      post(["open", id, name, request]);
      readings.set(id, reading);
    }

    const next = async (): Promise<IteratorResult<unknown>> => {
      while (reading.arrived.length === 0) {
        if (reading.state === "done") {
          return { done: true, value: undefined };
        }

        if (reading.state !== "open") {
          throw reading.state.error;
        }

        await new Promise<void>((resolve) => {
          reading.wake = resolve;
        });
      }

      taken += 1;

      if (taken % (valuesAhead / 2) === 0) {
        post(["more", id, valuesAhead / 2]);
      }

      return { done: false, value: reading.arrived.shift() };
    };

    return {
      next,
      return: async () => {
        if (readings.delete(id)) {
          post(["stop", id]);
        }

        reading.arrived.length = 0;
        reading.state = "done";
        reading.wake();

        return { done: true, value: undefined };
      },
    };
  };

  const settle = (id: number, outcome: "done" | { readonly error: unknown }, value?: unknown) => {
    const waiting = requests.get(id);
    const reading = readings.get(id);
    requests.delete(id);
    readings.delete(id);

    if (outcome === "done") {
      waiting?.resolve(value);
    } else {
      waiting?.reject(outcome.error);
    }

    if (reading) {
      reading.state = outcome;
      reading.wake();
    }
  };

  const stopWriting = (writing: Writing | undefined) => {
    writing?.stopping.abort();
    writing?.wake();
  };

  const take = (frame: Frame) => {
    switch (frame[0]) {
      case "message":
        services.tell(frame[1], frame[2], sender());
        break;
      case "request":
        void answerRequest(frame[1], frame[2], frame[3]);
        break;
      case "answer":
        settle(frame[1], "done", frame[2]);
        break;
      case "failure":
        settle(frame[1], { error: frame[2] });
        break;
      case "open":
        void writeStream(frame[1], frame[2], frame[3]);
        break;
      case "value": {
        const reading = readings.get(frame[1]);
        reading?.arrived.push(frame[2]);
        reading?.wake();
        break;
      }
      case "more": {
        const writing = writings.get(frame[1]);

        if (writing) {
          writing.allowed += frame[2];
          writing.wake();
        }
        break;
      }
      case "stop":
        stopWriting(writings.get(frame[1]));
        break;
    }
  };

  return {
    send: (name, message) => sendEncoded(encodeMessage(name, message)),
    sendEncoded,

    request: (name, request) =>
      new Promise((resolve, reject) => {
        if (hasEnded) {
          throw connectionEnded();
        }

        lastId += 1;
        post(["request", lastId, name, request]);
        requests.set(lastId, { resolve, reject });
      }),

    stream: (name, request) => ({ [Symbol.asyncIterator]: () => readStream(name, request) }),

    receive: (bytes) => take(decode(bytes) as Frame),

    end: () => {
      hasEnded = true;

      for (const id of [...requests.keys(), ...readings.keys()]) {
        settle(id, { error: connectionEnded() });
      }

      for (const writing of writings.values()) {
        stopWriting(writing);
      }
    },
  };
};
