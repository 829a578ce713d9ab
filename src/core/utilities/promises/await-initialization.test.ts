/*
 * Checks the race between an initialization and its time limit, on fake timers. A late one leads
 * to a warning and a normal return, while one that settles in time decides the outcome itself.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { onAbort } from "#core/utilities/events/abort.ts";
import { awaitInitializationOrTimeout } from "./await-initialization.ts";

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

const awaitWithin5Seconds = (initialization: Promise<unknown>) => {
  const logWarning = vi.fn();

  const finished = awaitInitializationOrTimeout(initialization, {
    // Built on the faked setTimeout, and cleared on abort, so that the count of timers shows
    // whether a wait was cleaned up.
    delay: (milliseconds, signal) =>
      new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, milliseconds);
        onAbort(signal, () => clearTimeout(timer));
      }),
    logWarning,
    timeoutMs: 5_000,
    context: "storage-initialization",
    storageName: "userPreferencesPersistentStorage",
  });

  return { finished, logWarning };
};

it("an initialization that takes too long is told of, and waited for no longer", async () => {
  // This promise never settles, so only the time limit can end the wait.
  const { finished, logWarning } = awaitWithin5Seconds(new Promise(() => {}));

  await vi.advanceTimersByTimeAsync(5_000);
  await finished;

  expect(logWarning.mock.calls).toEqual([
    [
      "[storage-initialization]: userPreferencesPersistentStorage did not initialize within 5000ms; proceeding with defaults.",
    ],
  ]);
});

it("an initialization in time ends the wait, also by failing", async () => {
  const { finished, logWarning } = awaitWithin5Seconds(Promise.resolve());
  const failing = awaitWithin5Seconds(Promise.reject(new Error("some failure")));

  await finished;
  await expect(failing.finished).rejects.toThrow("some failure");

  // Neither success nor failure may leave its five second timer running.
  expect(vi.getTimerCount()).toBe(0);
  expect(logWarning).not.toHaveBeenCalled();
});
