import { decodeAll, encode } from "./codec.ts";
import type { Services } from "./services.ts";
import {
  createReading,
  createWriting,
  type EndOfStream,
  type Reading,
  type Writing,
} from "./streams.ts";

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

/** The functions by which the transport tells a peer of bytes and of its end. */
export type PeerTransport = {
  /** Takes also several transmissions that have been put together. */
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

const endOfConnection = "ConnectionEnded";

/** The error of whatever waits for the other side when that has gone. */
export const connectionEnded = (message = "The connection ended") =>
  Object.assign(new Error(message), { name: endOfConnection });

export const isConnectionEnded = (error: unknown): boolean =>
  (error as Error | undefined)?.name === endOfConnection;

/** The handler for `catch` where the end of the connection is no failure: `request.catch(unlessConnectionEnded)`. */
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
  const end = new AbortController();

  const sendEncoded = (bytes: Uint8Array<ArrayBuffer>) => {
    if (!end.signal.aborted) {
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
      post(["answer", id, await services.answer(name, request, sender(), end.signal)]);
    } catch (error) {
      postFailure(id, error);
    }
  };

  const writeStream = async (id: number, name: string, request: unknown) => {
    const writing = createWriting();
    const { signal } = writing;
    writings.set(id, writing);

    try {
      for await (const value of services.open(name, request, sender(), signal)) {
        if (signal.aborted) {
          return;
        }

        post(["value", id, value]);
        await writing.untilNextIsWanted();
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
    const reading = createReading({
      onMore: (count) => post(["more", id, count]),
      onStop: () => {
        if (readings.delete(id)) {
          post(["stop", id]);
        }
      },
    });

    if (end.signal.aborted) {
      reading.end({ error: connectionEnded() });
    } else {
      post(["open", id, name, request]);
      readings.set(id, reading);
    }

    return reading.iterator;
  };

  const settle = (id: number, outcome: EndOfStream, value?: unknown) => {
    const waiting = requests.get(id);
    const reading = readings.get(id);
    requests.delete(id);
    readings.delete(id);

    if (outcome === "done") {
      waiting?.resolve(value);
    } else {
      waiting?.reject(outcome.error);
    }

    reading?.end(outcome);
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
      case "value":
        readings.get(frame[1])?.take(frame[2]);
        break;
      case "more":
        writings.get(frame[1])?.allow(frame[2]);
        break;
      case "stop":
        writings.get(frame[1])?.stop();
        break;
    }
  };

  return {
    send: (name, message) => sendEncoded(encodeMessage(name, message)),
    sendEncoded,

    request: (name, request) =>
      new Promise((resolve, reject) => {
        if (end.signal.aborted) {
          throw connectionEnded();
        }

        lastId += 1;
        post(["request", lastId, name, request]);
        requests.set(lastId, { resolve, reject });
      }),

    stream: (name, request) => ({ [Symbol.asyncIterator]: () => readStream(name, request) }),

    receive: (bytes) => {
      for (const frame of decodeAll(bytes) as Frame[]) {
        take(frame);
      }
    },

    end: () => {
      end.abort();

      for (const id of [...requests.keys(), ...readings.keys()]) {
        settle(id, { error: connectionEnded() });
      }

      for (const writing of writings.values()) {
        writing.stop();
      }
    },
  };
};
