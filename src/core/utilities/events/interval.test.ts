/*
 * Drives an interval on fake timers through start, restart and stop, and checks the count each
 * tick passes on.
 */
import { expect, it, vi } from "vitest";
import { interval } from "./interval.ts";

it("counts its ticks from each start", () => {
  vi.useFakeTimers();

  const onTick = vi.fn();
  const every2Seconds = interval({
    setControlledInterval: (callback, milliseconds) => {
      const timer = setInterval(callback, milliseconds);

      return () => clearInterval(timer);
    },
  })(2, onTick);

  every2Seconds.start(true);
  // A timer is already held here, so this start returns early and its `runNow` adds no tick.
  every2Seconds.start(true);
  expect(onTick.mock.calls.flat()).toEqual([1]);

  vi.advanceTimersByTime(2_000);
  expect(onTick.mock.calls.flat()).toEqual([1, 2]);

  every2Seconds.restart();
  vi.advanceTimersByTime(2_000);
  expect(onTick.mock.calls.flat()).toEqual([1, 2, 1]);

  every2Seconds.stop();
  expect(every2Seconds.isRunning()).toBe(false);
  expect(vi.getTimerCount()).toBe(0);

  vi.useRealTimers();
});
