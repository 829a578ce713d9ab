/*
 * Checks the detection of sleep with made-up clocks and fake timers, so that ten minutes or eight
 * hours go by at once.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { onResume } from "./power.ts";

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

it("tells of each sleep once, but not of a busy machine", () => {
  const listener = vi.fn();
  let awake = 0;
  let asleep = 0;
  const stop = onResume(listener, { always: () => awake + asleep, awake: () => awake });

  // Each pass fires the 5-second check twice. With 600_000 the awake clock leaps, but the
  // difference between both clocks stays 0.
  const pass = (time: number) => {
    awake += time;
    vi.advanceTimersByTime(10_000);
  };

  pass(10_000);
  pass(600_000);
  expect(listener).toHaveBeenCalledTimes(0);

  asleep += 5_000;
  pass(10_000);
  pass(10_000);
  expect(listener).toHaveBeenCalledTimes(1);

  asleep += 8 * 3_600_000;
  pass(10_000);
  expect(listener).toHaveBeenCalledTimes(2);

  stop();
  asleep += 5_000;
  pass(10_000);
  expect(listener).toHaveBeenCalledTimes(2);
});
