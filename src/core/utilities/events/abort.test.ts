/*
 * Checks that work tied to an abort signal ends with it, and that nothing stays behind afterwards.
 * The first group follows a source signal through a controller, a callback and a promise, and
 * counts the listeners left on the source. The second uses fake timers to reach the exact
 * millisecond of a timeout.
 */
import { getEventListeners } from "node:events";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { chainSignal, onAbort, rejectPromiseBy, setTimeoutFor } from "./abort.ts";

describe("following a signal", () => {
  it.each(["before", "after"])("works for one that aborts %s", async (when) => {
    const source = new AbortController();
    const follower = new AbortController();
    const callback = vi.fn();

    if (when === "before") {
      source.abort("some reason");
    }

    chainSignal(follower, source.signal);
    onAbort(source.signal, callback);
    // The expectation is attached before the abort and awaited after it, so the rejection never
    // goes unhandled.
    const rejected = expect(rejectPromiseBy(source.signal)).rejects.toBe("some reason");

    // Does nothing in the "before" case: a controller aborts only once and keeps its first reason.
    source.abort("some reason");

    await rejected;
    expect(follower.signal.reason).toBe("some reason");
    expect(callback).toHaveBeenCalledTimes(1);
  });

  it("ends with the controller that follows", () => {
    const source = new AbortController();
    const follower = new AbortController();

    chainSignal(follower, source.signal);
    expect(getEventListeners(source.signal, "abort")).toHaveLength(1);

    follower.abort();
    // Without this removal, a signal that lives long would gather a listener for each controller
    // that ever followed it.
    expect(getEventListeners(source.signal, "abort")).toHaveLength(0);
  });

  it("can be ended", () => {
    const source = new AbortController();
    const callback = vi.fn();

    onAbort(source.signal, callback)();
    source.abort();

    expect(callback).not.toHaveBeenCalled();
  });
});

describe("with a limit of time", () => {
  const setControlledTimeout = (callback: () => void, milliseconds: number) => {
    const timer = setTimeout(callback, milliseconds);

    return () => clearTimeout(timer);
  };

  beforeEach(() => {
    vi.useFakeTimers();
  });

  afterEach(() => {
    vi.useRealTimers();
  });

  it("a controller aborts when the time is up", () => {
    const { signal } = setTimeoutFor({ setControlledTimeout })(new AbortController(), 1_500);

    vi.advanceTimersByTime(1_499);
    expect(signal.aborted).toBe(false);

    vi.advanceTimersByTime(1);
    // The duration is written in whole seconds here, so 1,500 ms reads as 1s.
    expect(signal.reason).toBe("Operation timed out: timeout 1s");
  });

  it("a controller that aborts earlier leaves no timer behind", () => {
    setTimeoutFor({ setControlledTimeout })(new AbortController(), 1_500).abort();

    expect(vi.getTimerCount()).toBe(0);
  });
});
