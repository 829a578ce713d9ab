/*
 * Checks timeouts, intervals, delays, backoff and clocks together, as one container wires them.
 * Registering the clocks is enough, since their feature depends on that of the timers. Time is
 * faked and moves only when a test advances it, and the advancing is asynchronous so that promise
 * callbacks run between timers. Several tests also count the timers, listeners or disposers that
 * are left, because one that stays behind would not show in the results.
 */
import { getEventListeners } from "node:events";
import { autorun } from "mobx";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { globalDisposers } from "#core/graceful-close/contracts.ts";
import { createAbortError } from "#core/utilities/errors/errors.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  type BackoffOptions,
  backoffCallerInjectionToken,
  computedIntervalInjectionToken,
  computedMinuteIntervalInjectionToken,
  delayInjectionToken,
  setControlledIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "./contracts.ts";
import { computedIntervalFeature } from "./feature.ts";

let di: Container;

beforeEach(() => {
  // Starting at 0 makes each time that is read below the number of milliseconds since the test
  // began.
  vi.useFakeTimers({ now: 0 });
  di = createContainer("test");
  registerFeature(di, computedIntervalFeature);
  runAllTestUtilityRunnables(di);
});

afterEach(() => {
  vi.useRealTimers();
});

it("holds nothing of timeouts that have fired or were cancelled", async () => {
  const callback = vi.fn();
  const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);
  setControlledTimeout(callback, 10);
  setControlledTimeout(callback, 10)();
  void di.inject(delayInjectionToken)(10);
  // Of three timeouts one was cancelled at once, which leaves the first one and that of the delay.
  expect(globalDisposers.size).toBe(2);

  await vi.advanceTimersByTimeAsync(10);

  expect(callback).toHaveBeenCalledOnce();
  expect(globalDisposers.size).toBe(0);
});

it("lets go of its signal after a delay, and of the timer when the signal aborts first", async () => {
  const delay = di.inject(delayInjectionToken);
  const controller = new AbortController();
  void delay(10, controller.signal);
  await vi.advanceTimersByTimeAsync(10);
  // The signal has not aborted and could serve further delays, so a finished one must leave no
  // listener on it.
  expect(getEventListeners(controller.signal, "abort")).toEqual([]);

  void delay(10, controller.signal);
  controller.abort();
  expect(vi.getTimerCount()).toBe(0);
});

// 90 days are more milliseconds than the platform's timers can take, which would make them fire
// almost at once. The 20 days that pass are less than the longest wait that is asked for instead.
it("does not fire at once when the time is very long", async () => {
  const callback = vi.fn();
  const days = 24 * 60 * 60_000;
  di.inject(setControlledTimeoutInjectionToken)(callback, 90 * days);
  di.inject(setControlledIntervalInjectionToken)(callback, 90 * days);

  await vi.advanceTimersByTimeAsync(20 * days);

  expect(callback).not.toHaveBeenCalled();
});

it("ends timers with the application", async () => {
  const callback = vi.fn();
  di.inject(setControlledTimeoutInjectionToken)(callback, 10);
  di.inject(setControlledIntervalInjectionToken)(callback, 10);

  await di.inject(closeApplicationInjectionToken)();
  await vi.advanceTimersByTimeAsync(100);

  expect(callback).not.toHaveBeenCalled();
});

it("delays until the time is up or the signal aborts", async () => {
  const delay = di.inject(delayInjectionToken);
  const controller = new AbortController();
  const ended: string[] = [];
  void delay(100).then(() => ended.push("time"));
  void delay(100, controller.signal).then(() => ended.push("aborted"));
  void delay(100, AbortSignal.abort()).then(() => ended.push("aborted before"));

  await vi.advanceTimersByTimeAsync(50);
  controller.abort();
  // No time passes here, but the promise callbacks get to run.
  await vi.advanceTimersByTimeAsync(0);
  expect(ended).toEqual(["aborted before", "aborted"]);

  await vi.advanceTimersByTimeAsync(50);
  expect(ended).toEqual(["aborted before", "aborted", "time"]);
  expect(vi.getTimerCount()).toBe(0);
});

describe("calling with backoff", () => {
  const failure = result.error("refused");
  const { signal } = new AbortController();

  // Gives the outcomes one by one, then failures once they run out, and notes the time of each
  // call.
  const callWithBackoff = async (
    outcomes: readonly unknown[],
    options: Omit<BackoffOptions, "signal"> & { readonly signal?: AbortSignal } = {},
  ) => {
    const times: number[] = [];
    const outcome = di.inject(backoffCallerInjectionToken)(
      async () => {
        times.push(Date.now());

        // The time of this call is already in the list, so its index is one less than the length.
        return (outcomes[times.length - 1] ?? failure) as typeof failure;
      },
      { signal, ...options },
    );
    // The clock has to move while the call is pending, or its pauses would not end. The catch lets
    // the clock finish when options are refused, and the rejection still reaches the test through
    // the await below.
    await Promise.all([outcome.catch(() => {}), vi.advanceTimersByTimeAsync(60_000)]);

    return { times, outcome: await outcome };
  };

  const aborted = result.error(createAbortError());
  const success = result.ok("1.31");

  // The times are sums of the pauses: 500, 1500 and 4500 milliseconds put the calls at 0, 500,
  // 2000 and 6500. An abort error ends the attempts although more are left.
  it.each([
    [[], {}, [0, 1_000, 3_000, 7_000, 15_000], failure],
    [[failure, success], {}, [0, 1_000], success],
    [[failure, aborted], {}, [0, 1_000], aborted],
    [[], { maxAttempts: 1 }, [0], failure],
    [[], { initialTimeout: 500, scaleFactor: 3, maxAttempts: 4 }, [0, 500, 2_000, 6_500], failure],
  ])("given %j and %j, calls at %j", async (outcomes, options, times, outcome) => {
    expect(await callWithBackoff(outcomes, options)).toEqual({ times, outcome });
  });

  it("ends as soon as it is aborted during a pause", async () => {
    const controller = new AbortController();
    // This is called before the pause begins, so the delay finds the signal aborted and resolves
    // at once, with no second call.
    const onIntermediateError = vi.fn(() => controller.abort());

    expect(await callWithBackoff([], { signal: controller.signal, onIntermediateError })).toEqual({
      times: [0],
      outcome: aborted,
    });
    expect(onIntermediateError.mock.calls).toEqual([["refused", 1]]);
  });

  it.each([
    [{ maxAttempts: 0 }, "maxAttempts must be positive"],
    [{ maxAttempts: 1.5 }, "maxAttempts must be an integer"],
    [{ scaleFactor: 0.5 }, "scaleFactor must be greater than or equal to 1"],
    [{ scaleFactor: Number.NaN }, "scaleFactor must be greater than or equal to 1"],
    [{ scaleFactor: Number.POSITIVE_INFINITY }, "scaleFactor must be finite"],
    [{ initialTimeout: 0 }, "initialTimeout must be positive"],
    [{ initialTimeout: 1.5 }, "initialTimeout must be an integer"],
  ])("refuses %j", async (options, message) => {
    await expect(callWithBackoff([], options)).rejects.toThrow(message);
  });
});

describe("a clock", () => {
  it("runs once for all who observe it, and only then", async () => {
    const clock = di.inject(computedIntervalInjectionToken, 100);
    await vi.advanceTimersByTimeAsync(30);
    // Nobody observes the clock yet, so it still shows the time at which it was made.
    expect(clock.get()).toBe(0);

    const times: number[] = [];
    const stops = [autorun(() => times.push(clock.get())), autorun(() => clock.get())];
    await vi.advanceTimersByTimeAsync(350);
    // The first observer refreshes the clock to 30, and the ticks count from there. The next one
    // would come at 430, after the 380 that are reached.
    expect(times).toEqual([30, 130, 230, 330]);

    for (const stop of stops) {
      stop();
    }

    // The interval ends with the last observer.
    expect(vi.getTimerCount()).toBe(0);
  });

  // Sharing one clock for each period lets its observers share one interval.
  it("is the same for the same period", () => {
    expect(di.inject(computedMinuteIntervalInjectionToken)).toBe(
      di.inject(computedIntervalInjectionToken, 60_000),
    );
  });
});
