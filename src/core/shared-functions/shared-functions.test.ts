/*
 * Tries shared functions across a connected main and window: results and errors, values of many
 * kinds, aborts and streams. The functions are declared on both sides but implemented in main
 * alone, so what the window injects has to ask main. Each test gets newly connected processes, and
 * `ended` records when the stream in main has really come to its end.
 */
import { getEventListeners } from "node:events";
import { setImmediate } from "node:timers/promises";
import { beforeEach, describe, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { getSharedFunction, getSharedStream, implement } from "./contracts.ts";
import { sharedFunctionsMainFeature } from "./main/feature.ts";
import { sharedFunctionsWindowFeature } from "./page/feature.ts";

type Options = { readonly options: { readonly signal: AbortSignal } };

const failInjectable = getSharedFunction<(path: string) => Promise<Result<string>>>("fail");
const waitInjectable = getSharedFunction<(options: Options) => Promise<string>>("wait");
const countInjectable = getSharedStream<(options: Options) => AsyncIterable<number>>("count");
const echoInjectable = getSharedFunction<(...args: unknown[]) => Promise<unknown>>("echo");

/**
 * Waits for an abort that is still to come. A signal that has already aborted fires no further
 * event and would leave this pending.
 */
const untilAborted = (signal: AbortSignal) =>
  new Promise<void>((resolve) => signal.addEventListener("abort", () => resolve()));

describe("functions that both processes have", () => {
  let window: Container;
  let closePage: () => void;
  let ended: string[];

  beforeEach(async () => {
    ended = [];

    const shared = getFeature({
      id: "shared",
      register: (di) =>
        di.register(failInjectable, waitInjectable, countInjectable, echoInjectable),
    });

    // Registered in main alone. Were it in the window too, the window would find an implementation
    // of its own and nothing would cross.
    const implementations = getFeature({
      id: "implementations",
      register: (di) =>
        di.register(
          implement(failInjectable, () => async (path) => {
            // Carries a cause and properties beyond the message, which a plain copy of name and
            // message would lose.
            const error = new Error("no such file", { cause: new Error("worn out") });

            return result.error(Object.assign(error, { code: "ENOENT", path, stderr: "gone" }));
          }),
          implement(waitInjectable, () => async ({ options }) => {
            await untilAborted(options.signal);

            return "aborted";
          }),
          implement(
            countInjectable,
            () =>
              async function* ({ options }) {
                yield 1;
                yield 2;
                // After two values the stream stays open until its signal aborts, so "count"
                // enters `ended` only once the abort has reached main.
                await untilAborted(options.signal);
                ended.push("count");
              },
          ),
          implement(
            echoInjectable,
            () =>
              async (...args) =>
                args,
          ),
        ),
      dependencies: [shared],
    });

    ({ window, closePage } = await connectProcesses({
      main: [sharedFunctionsMainFeature, implementations],
      window: [sharedFunctionsWindowFeature, shared],
    }));
  });

  it("give a window main's Result, with all that an error tells", async () => {
    const answer = await window.inject(failInjectable)("/notes");

    expect(answer).toMatchObject({
      isOk: false,
      error: { message: "no such file", code: "ENOENT", path: "/notes", stderr: "gone" },
    });
    expect(answer).toHaveProperty("error.cause.message", "worn out");
  });

  it("take bytes, big numbers and what is missing", async () => {
    // Covers bytes, an integer beyond the 2 ** 53 up to which numbers are exact, `undefined`, a
    // nested null and text outside ASCII.
    const values = [new Uint8Array([1, 2]), 2n ** 60n, undefined, { a: [null] }, "ü"];

    expect(await window.inject(echoInjectable)(...values)).toEqual(values);
    await expect(window.inject(echoInjectable)(() => {})).rejects.toThrow(
      'A function cannot cross to main, which is to do "echo"',
    );
  });

  it("are aborted in main, however early", async () => {
    const controller = new AbortController();
    const options = { signal: controller.signal };
    const later = window.inject(waitInjectable)({ options });
    // Aborts in the same turn as the call, before main can have answered. The second call below
    // starts with a signal that has already aborted, and main's implementation still sees an
    // abort.
    controller.abort();

    expect(await later).toBe("aborted");
    expect(await window.inject(waitInjectable)({ options })).toBe("aborted");
  });

  it("leave a signal alone that outlives them", async () => {
    const { signal } = new AbortController();
    await window.inject(echoInjectable)({ signal });

    // The signal never aborts here. Leaving the loop returns the iterator, and that alone has to
    // end the stream in main.
    for await (const _ of window.inject(countInjectable)({ options: { signal } })) {
      break;
    }

    await expect.poll(() => ended).toEqual(["count"]);
    // Both the call and the stream must have taken their listeners off, or a signal that lives
    // long would gather one for each use.
    expect(getEventListeners(signal, "abort")).toEqual([]);
  });

  it("stream until the signal aborts, or the page goes", async () => {
    const controller = new AbortController();
    const options = { signal: controller.signal };
    const read: number[] = [];

    for await (const number of window.inject(countInjectable)({ options })) {
      read.push(number);

      if (number === 2) {
        // The abort ends the loop like a stream that is done, without an error, so the values read
        // so far stay as they are.
        controller.abort();
      }
    }

    expect(read).toEqual([1, 2]);
    await expect.poll(() => ended).toEqual(["count"]);

    const reading = window.inject(countInjectable)({
      options: { signal: new AbortController().signal },
    });
    const rest = (async () => {
      for await (const _ of reading);
    })();
    // Handled from the start, so that a rejection is not reported as unhandled should it come
    // before the expectation below is attached.
    rest.catch(() => {});
    // Gives the stream some turns of the event loop to get under way in main before the page goes.
    await setImmediate();
    await setImmediate();
    closePage();

    await expect(rest).rejects.toThrow("The connection ended");
    // The second "count" shows that the page's going aborted the signal in main, though the
    // window's own signal never did.
    await expect.poll(() => ended).toEqual(["count", "count"]);
  });
});
