/*
 * Checks on fake timers that calls close together share one run, made with the last arguments, and
 * one outcome, be it a value or an error.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { debouncePromiseFor } from "./debounce.ts";

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

it("a debounced function runs once, and answers all who asked", async () => {
  const debounce = debouncePromiseFor((callback, milliseconds) => {
    const timer = setTimeout(callback, milliseconds);

    return () => clearTimeout(timer);
  });
  const search = vi.fn((text: string) => {
    if (text === "bad") {
      throw new Error("some failure");
    }

    return text.toUpperCase();
  });
  const debounced = debounce(search, 100);

  const first = debounced("a");
  vi.advanceTimersByTime(50);
  const second = debounced("ab");
  // The second call came at 50 ms and restarted the wait, so the run is due at 150 and not yet at
  // 149.
  vi.advanceTimersByTime(99);
  expect(search).not.toHaveBeenCalled();

  vi.advanceTimersByTime(1);
  expect(await Promise.all([first, second])).toEqual(["AB", "AB"]);
  expect(search.mock.calls).toEqual([["ab"]]);

  // The rejection is expected before the timer fires, so that it is handled when it comes.
  const failing = expect(debounced("bad")).rejects.toThrow("some failure");
  vi.advanceTimersByTime(100);
  await failing;
});
