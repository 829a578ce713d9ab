/*
 * Checks closing and time limits on a container that holds the real feature, with only the two log
 * functions replaced. The closing tests run on a fake clock: a test starts `close` without waiting
 * for it, moves the clock forward, and then reads the elapsed time and the failure from variables
 * that `close` fills in.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import {
  closeApplicationInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import {
  type Log,
  logErrorInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import {
  globalDisposers,
  involveInGracefulCloseOfApplicationInjectionToken,
  withAutoDisposeInjectionToken,
  withTimeToLiveInjectionToken,
} from "./contracts.ts";
import { withAutoDisposeFeature } from "./feature.ts";

const wait = (milliseconds: number) =>
  new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

let di: Container;
const logWarning = vi.fn<Log>();
const logError = vi.fn<Log>();

beforeEach(() => {
  di = createContainer("test");
  registerFeature(di, withAutoDisposeFeature);
  // The two mocks live as long as the module, so calls logged in one test would otherwise count in
  // the next.
  vi.clearAllMocks();
  di.override(logWarningInjectionToken, () => logWarning);
  di.override(logErrorInjectionToken, () => logError);
});

describe("closing", () => {
  let closedAfter: number | undefined;
  let failure: unknown;

  const involve = (workId: string, disposer: () => unknown) =>
    di.inject(involveInGracefulCloseOfApplicationInjectionToken)(workId, disposer);

  // Catches the failure instead of passing it on, because the tests do not await this promise and
  // a rejection would go unhandled. As long as closing is under way, `closedAfter` stays
  // undefined.
  const close = async () => {
    const start = Date.now();
    await di
      .inject(closeApplicationInjectionToken)()
      .catch((error: unknown) => {
        failure = error;
      });
    closedAfter = Date.now() - start;
  };

  // The fake timers also replace `Date`, which makes the difference between two calls of
  // `Date.now()` exact.
  beforeEach(() => {
    vi.useFakeTimers();
    closedAfter = undefined;
    failure = undefined;
  });

  afterEach(() => {
    vi.useRealTimers();
  });

  // The two slow items need 10 seconds each and are both given up at 5,000 ms. Had they been
  // waited for in turn, closing would take twice as long.
  it("waits for all work, whatever fails or hangs", async () => {
    const error = new Error("no such watcher");
    let written = "";
    involve("slow", () => wait(10_000));
    involve("failing", () => {
      throw error;
    });
    involve("write-file(/settings)", async () => {
      for (const part of ["one ", "two ", "three"]) {
        await wait(1_000);
        written += part;
      }
    });
    involve("slow-too", () => wait(10_000));

    void close();
    // One millisecond before the limit. The failing item failed at 0 ms and the file was written
    // at 3,000 ms, yet closing still waits for the slow ones.
    await vi.advanceTimersByTimeAsync(4_999);
    expect(closedAfter).toBeUndefined();
    await vi.advanceTimersByTimeAsync(10_000);

    expect({ closedAfter, failure, written }).toEqual({
      closedAfter: 5_000,
      failure: error,
      written: "one two three",
    });
    expect(logError.mock.calls).toEqual([['[GRACEFUL-CLOSE]: "failing" failed', error]]);
    expect(logWarning.mock.calls).toEqual(
      ["slow", "slow-too"].map((workId) => [
        `Tried to do graceful close of application, but "${workId}" took too long, and close was done despite that.`,
      ]),
    );
  });

  // The runnable fails at once, but closing lasts the 1,000 ms that the write needs, and still
  // reports the error of the runnable.
  it("waits for work when something else fails at closing", async () => {
    const error = new Error("no connection");
    di.register(
      getInjectable({
        id: "failing-runnable",
        injectionToken: onClosingOfApplicationInjectionToken,
        instantiate: () => ({
          run: () => {
            throw error;
          },
        }),
      }),
    );
    involve("write-file(/settings)", () => wait(1_000));

    void close();
    await vi.advanceTimersByTimeAsync(3_000);

    expect({ closedAfter, failure }).toEqual({ closedAfter: 1_000, failure: error });
  });

  it("leaves out what its owner has ended or taken back, and what is added", async () => {
    const stop = vi.fn();
    const start = di.inject(withAutoDisposeInjectionToken)((name: string) => () => stop(name));
    start("running");
    // The disposer is called right here, so "ended" comes first in the calls of `stop`, and
    // closing does not call it again.
    start("ended")();
    // Calls the function that takes the work back, not the disposer, so "written" never reaches
    // `stop`.
    involve("written", () => stop("written"))();
    // This adds work during the closing run, which has copied its items by then, so "added" is not
    // called.
    involve("adding", () => involve("added", () => stop("added")));

    void close();
    await vi.advanceTimersByTimeAsync(0);

    expect(stop.mock.calls).toEqual([["ended"], ["running"]]);
    expect(closedAfter).toBe(0);
  });
});

describe("a function with a time to live", () => {
  // Gives the signal that the limited function receives, which is the combined one and not the one
  // passed in.
  const getSignal = (timeoutMs: number, signal = new AbortController().signal) =>
    di.inject(withTimeToLiveInjectionToken)((_url: string, given: AbortSignal) => given, {
      timeoutMs,
    })("/charts", signal);

  it("is aborted when the time is up", async () => {
    const signal = getSignal(10);

    expect(signal.aborted).toBe(false);
    await vi.waitFor(() => expect(signal.aborted).toBe(true));
  });

  it("is aborted by its caller and by the close", async () => {
    // A minute is far longer than the test takes, so the time limit cannot be what aborts the
    // signal.
    const signal = getSignal(60_000);

    expect(getSignal(60_000, AbortSignal.abort()).aborted).toBe(true);
    expect(signal.aborted).toBe(false);
    await di.inject(closeApplicationInjectionToken)();
    expect(signal.aborted).toBe(true);
  });
});

// The set is shared by the whole module, so calling `stop` also leaves it empty for others. It
// holds the very function that the caller was given.
it("lets tests reach what is outstanding in any container", () => {
  runAllTestUtilityRunnables(di);
  const stop = di.inject(withAutoDisposeInjectionToken)(() => () => {})();

  expect([...globalDisposers]).toEqual([stop]);
  stop();
  expect([...globalDisposers]).toEqual([]);
});
