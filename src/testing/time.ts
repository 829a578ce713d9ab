import { onTestFinished, vi } from "vitest";

const setRealTimeout = globalThis.setTimeout;

/** Lets the time of timers and dates stand still at a moment, until the test has finished. */
export const useFakeTime = (dateTime = "2015-10-21T07:28:00Z"): void => {
  vi.useFakeTimers({
    now: new Date(dateTime),
    toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval", "Date"],
  });
  onTestFinished(() => {
    vi.useRealTimers();
  });
};

/** Runs and awaits the timers that fall due meanwhile. */
export const advanceFakeTime = async (milliseconds: number): Promise<void> => {
  await vi.advanceTimersByTimeAsync(milliseconds);
};

/** Lets everything go on that waits for nothing but promises. */
export const flushPromises = async (): Promise<void> => {
  await new Promise((resolve) => setRealTimeout(resolve, 0));

  if (vi.isFakeTimers()) {
    await advanceFakeTime(0);
  }
};

/** Whether a promise has settled by now, either way. */
export const getPromiseStatus = async (
  promise: Promise<unknown>,
): Promise<{ readonly fulfilled: boolean }> => {
  const status = { fulfilled: false };
  const settle = () => {
    status.fulfilled = true;
  };
  promise.then(settle, settle);
  await flushPromises();

  return status;
};
