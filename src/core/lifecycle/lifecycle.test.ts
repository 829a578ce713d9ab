/*
 * Checks the order in which an application starts and closes. Runnables registered for the phases
 * write to one list of events before and after their work, and the tests compare that list, so a
 * wrong order, a repetition or a missing phase all show in it.
 */
import { setImmediate } from "node:timers/promises";
import { observable, runInAction } from "mobx";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import {
  afterApplicationIsLoadedInjectionToken,
  anytimeAfterApplicationIsLoadedInjectionToken,
  beforeApplicationIsLoadingInjectionToken,
  closeApplicationInjectionToken,
  gracefulApplicationCloseSignalInjectionToken,
  onClosingOfApplicationInjectionToken,
  onLoadOfApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { featureFlagInjectionToken, getFeature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import { type Log, logErrorInjectionToken } from "#core/logging/contracts.ts";
import { waitUntilApplicationHasLoadedInjectable } from "./contracts.ts";
import { applicationFeature } from "./feature.ts";

const phases = {
  before: beforeApplicationIsLoadingInjectionToken,
  load: onLoadOfApplicationInjectionToken,
  after: afterApplicationIsLoadedInjectionToken,
  anytime: anytimeAfterApplicationIsLoadedInjectionToken,
  closing: onClosingOfApplicationInjectionToken,
};

describe("an application", () => {
  let di: Container;
  let events: string[];
  let start: () => Promise<void>;
  let close: () => Promise<void>;

  // The second event is written only if `run` succeeds. A phase that throws or hangs therefore
  // leaves its name without "done".
  const during = (phase: keyof typeof phases, run: () => unknown = () => {}) =>
    di.register(
      getInjectable({
        id: `during-${phase}`,
        injectionToken: phases[phase],
        instantiate: () => ({
          run: async () => {
            events.push(phase);
            await run();
            events.push(`${phase} done`);
          },
        }),
      }),
    );

  beforeEach(() => {
    di = createContainer("some-container");
    registerFeature(di, applicationFeature);
    events = [];
    start = di.inject(startApplicationInjectionToken);
    // Injected before the tests register their runnables, so these must be found when closing runs
    // and not when the function is made.
    close = di.inject(closeApplicationInjectionToken);
    di.inject(waitUntilApplicationHasLoadedInjectable)().then(() => events.push("loaded"));
  });

  afterEach(() => {
    vi.useRealTimers();
  });

  it("goes through its phases once, one after the other", async () => {
    // Registered in reverse, so that the expected order can only come from the start itself. The
    // `setImmediate` keeps a phase open long enough for a next one that does not wait to show up
    // before "done".
    during("after");
    during("load", setImmediate);
    during("before", setImmediate);

    // Two calls at once and one after the end share a single promise, so each event appears once.
    await Promise.all([start(), start()]);
    await start();

    expect(events).toEqual([
      ...["before", "before done", "load", "load done"],
      ...["loaded", "after", "after done"],
    ]);
  });

  it("runs what may come anytime once it has loaded", async () => {
    during("anytime");
    during("load");
    await start();
    expect(events.indexOf("anytime")).toBeGreaterThan(events.indexOf("loaded"));

    di.register(
      getInjectable({
        id: "late",
        injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
        instantiate: () => ({ run: () => events.push("late") }),
      }),
    );
    // Nothing is awaited after the registration, so the runnable must have been run while it was
    // being registered.
    expect(events).toContain("late");
  });

  it("never counts as loaded when a phase before that fails, and still closes", async () => {
    during("load", () => {
      throw new Error("no space left");
    });
    during("after");
    during("closing");

    await expect(start()).rejects.toThrow("no space left");
    await close();

    // There is no "load done", since the runnable threw, and neither "loaded" nor "after", since
    // the start ended there. Closing goes on although the promise it waits for was rejected.
    expect(events).toEqual(["load", "closing", "closing done"]);
  });

  it("tells those who work for long that it closes, and nobody before", async () => {
    // Taken before the start, as long work would do, to show that the same signal object is
    // aborted later.
    const signal = di.inject(gracefulApplicationCloseSignalInjectionToken);
    await start();
    expect(signal.aborted).toBe(false);

    await close();
    expect(signal.aborted).toBe(true);
  });

  it("closes without a start when there was none", async () => {
    during("before");
    during("closing");

    await close();
    await close();

    // "before" is missing, so closing does not start anything, and the second close adds no
    // events.
    expect(events).toEqual(["closing", "closing done"]);
  });

  it("waits for a start under way before it closes", async () => {
    const { promise, resolve } = Promise.withResolvers<void>();
    during("load", () => promise);
    during("after");
    during("closing");

    void start();
    const closed = close();
    // Gives a close that does not wait the chance to write "closing" too early.
    await setImmediate();
    expect(events).toEqual(["load"]);

    resolve();
    await closed;
    // The last four events suffice: the phase after loading must also be over before closing
    // begins.
    expect(events.slice(-4)).toEqual(["after", "after done", "closing", "closing done"]);
  });

  it("closes all the same when the start hangs", async () => {
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    during("before", () => new Promise(() => {}));
    during("closing");

    void start();
    const closed = close();
    // One millisecond short of the 10,000 that closing grants a start, so nothing but "before" may
    // have happened.
    await vi.advanceTimersByTimeAsync(9_999);
    expect(events).toEqual(["before"]);

    await vi.advanceTimersByTimeAsync(1);
    await closed;
    expect(events).toEqual(["before", "closing", "closing done"]);
  });

  it("logs that a feature could not be turned on by its flag", () => {
    const logError = vi.fn<Log>();
    di.override(logErrorInjectionToken, () => logError);
    const error = new Error("no such folder");
    // Off at first, so that `register` is called, and throws, only when the flag changes and no
    // caller is there to catch it.
    const flag = observable.box(false);
    di.register(
      getInjectable2({
        id: "flag",
        injectionToken: featureFlagInjectionToken.for("charts"),
        instantiate: () => () => flag,
      }),
    );
    registerFeature(
      di,
      getFeature({
        id: "charts",
        register: () => {
          throw error;
        },
      }),
    );

    // MobX runs reactions before `runInAction` returns, so the error can be expected in the log
    // right away.
    runInAction(() => flag.set(true));

    expect(logError).toHaveBeenCalledExactlyOnceWith(
      '[APPLICATION]: Turning on feature "charts" failed',
      error,
    );
  });
});
