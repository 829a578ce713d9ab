/*
 * Joins two peers in one process, each handing its bytes to the other's receive, and checks
 * messages, requests and streams between them. Handlers are registered with the services of main,
 * and the window does the asking. Bytes arrive in a later microtask, so the tests wait with
 * setImmediate wherever something has to reach the other side before they go on.
 */
import { setImmediate } from "node:timers/promises";
import { beforeEach, describe, expect, it } from "vitest";
import { createPeer, type Peer, type PeerTransport } from "./peer.ts";
import { createServices, type Services } from "./services.ts";

describe("two connected peers", () => {
  let services: Services<string>;
  let main: Peer & PeerTransport;
  let window: Peer & PeerTransport;

  beforeEach(() => {
    services = createServices();
    // Names the window before it exists. That works because transmit reads the variable only when
    // bytes are sent, and by then both peers are made.
    main = createPeer({
      services,
      sender: () => "the window",
      transmit: (bytes) => queueMicrotask(() => window.receive(bytes)),
    });
    // Has services of its own, which stay empty: whatever is answered in these tests was answered
    // by main.
    window = createPeer({
      services: createServices(),
      sender: () => "main",
      transmit: (bytes) => queueMicrotask(() => main.receive(bytes)),
    });
  });

  it("tells every listener each message, in order and with its sender", async () => {
    const heard: unknown[] = [];
    const release = services.onMessage("news", (message) => heard.push(message));
    services.onMessage("news", (message, sender) => heard.push(`${message} from ${sender}`));

    window.send("news", 1);
    // Lets the message arrive before the listener is withdrawn. Otherwise the first listener could
    // miss it, and the test would say nothing about order.
    await setImmediate();
    release();
    window.send("news", 2);
    await setImmediate();

    expect(heard).toEqual([1, "1 from the window", "2 from the window"]);
  });

  it("answers a request with the handler's value or its error", async () => {
    services.onRequest("half", async (number) => {
      if (typeof number !== "number") {
        throw new TypeError("not a number");
      }

      return number / 2;
    });

    await expect(window.request("half", 4)).resolves.toBe(2);
    await expect(window.request("half", "a")).rejects.toMatchObject({
      name: "TypeError",
      message: "not a number",
    });
    // A name without a handler has to be refused at once, or the caller would wait for ever.
    await expect(window.request("third", 3)).rejects.toThrow('Nobody handles "third"');
  });

  it("lets a name be handled again once its handler was withdrawn", async () => {
    const release = services.onRequest("name", () => "first");
    expect(() => services.onRequest("name", () => "second")).toThrow(
      'Tried to handle "name" twice',
    );

    release();
    services.onRequest("name", () => "second");
    // Releases the first handler a second time. This must do nothing, although another handler has
    // the same name by now: a release may withdraw only what it registered.
    release();

    await expect(window.request("name")).resolves.toBe("second");
  });

  it("streams in order, only a little ahead of the reader, and stops with it", async () => {
    let made = 0;
    let stopped = false;

    services.onStream("numbers", async function* () {
      try {
        while (made < 1_000) {
          made += 1;
          yield made;
        }
      } finally {
        // Stays false if the generator ran through to 1,000, so true proves that it was ended
        // early from outside.
        stopped = made < 1_000;
      }
    });

    const read: unknown[] = [];

    for await (const number of window.stream("numbers")) {
      read.push(number);
      // Gives the generator time to run ahead as far as it may. Without the pause, the check below
      // could pass merely because nothing more had been made yet.
      await setImmediate();
      expect(made - read.length).toBeLessThanOrEqual(16);

      if (number === 100) {
        // Leaving the loop calls return on the iterator, which has to reach the generator on the
        // other side and run its finally block.
        break;
      }
    }

    await setImmediate();
    expect(read).toEqual(Array.from({ length: 100 }, (_, index) => index + 1));
    expect(stopped).toBe(true);
  });

  // The values before the failure must not be lost: both runs add "one" and "two" to the same
  // list, and only then does the second one throw.
  it("ends a stream with its last value, or with its error after what came before", async () => {
    services.onStream("lines", async function* (breaks) {
      yield "one";
      yield "two";

      if (breaks) {
        throw new Error("cut off");
      }
    });

    const read: unknown[] = [];
    const readAll = async (breaks: boolean) => {
      for await (const line of window.stream("lines", breaks)) {
        read.push(line);
      }
    };

    await readAll(false);
    await expect(readAll(true)).rejects.toThrow("cut off");
    expect(read).toEqual(["one", "two", "one", "two"]);
  });

  // The generator never yields, so it can only learn through its signal that nobody reads any
  // more. The pending next has to be settled too, with done, rather than wait for a value.
  it("stops a stream that has nothing to say", async () => {
    let stopped = false;
    services.onStream("silence", async function* (_request, _sender, signal) {
      await new Promise((resolve) => signal.addEventListener("abort", resolve));
      stopped = true;
    });

    const reading = window.stream("silence")[Symbol.asyncIterator]();
    const first = reading.next();
    // Lets the stream start at main first, so that there is a running generator to stop.
    await setImmediate();
    await reading.return?.();

    await expect(first).resolves.toMatchObject({ done: true });
    await setImmediate();
    expect(stopped).toBe(true);
  });

  it("tells of a failure even when the error itself cannot cross", async () => {
    services.onRequest("fetch", () => {
      const error = new Error("no answer");
      // An error that is its own cause cannot be encoded, since following the causes would never
      // end. The caller must still get a rejection with the message.
      error.cause = error;
      throw error;
    });

    await expect(window.request("fetch")).rejects.toThrow("no answer");
  });

  // Covers what is under way when the connection ends as well as what is asked afterwards. Each
  // has to be rejected, and the generator at main has to be told through its signal.
  it("leaves nobody waiting when the connection ends", async () => {
    let stopped = false;
    services.onRequest("never", () => new Promise(() => {}));
    services.onStream("silence", async function* (_request, _sender, signal) {
      await new Promise<void>((resolve) => signal.addEventListener("abort", () => resolve()));
      stopped = true;
    });

    const answer = window.request("never");
    const reading = (async () => {
      for await (const _ of window.stream("silence"));
    })();
    await setImmediate();

    // Both are ended by hand, because there is no real connection here whose closing either could
    // notice.
    window.end();
    main.end();

    await expect(answer).rejects.toThrow("The connection ended");
    await expect(reading).rejects.toThrow("The connection ended");
    await expect(window.request("never")).rejects.toThrow("The connection ended");
    // A stream begins only when it is read, so next is called to see the refusal.
    const tooLate = window.stream("silence")[Symbol.asyncIterator]().next();
    await expect(tooLate).rejects.toThrow("The connection ended");
    await setImmediate();
    expect(stopped).toBe(true);
  });
});
