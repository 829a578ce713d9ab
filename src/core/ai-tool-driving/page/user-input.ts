/*
 * Keeps the time of the last input in a closure that both functions share: one moves it forward,
 * the other waits until it is old enough.
 */
import { provide } from "#core/container/injectable.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { userInputInjectionToken } from "../contracts.ts";

/** In milliseconds. Who types takes less from key to key. */
const pause = 700;

export const userInputInjectable = provide(userInputInjectionToken, (di) => {
  const delay = di.inject(delayInjectionToken);
  let lastAt = Number.NEGATIVE_INFINITY;

  return {
    notice: () => {
      lastAt = performance.now();
    },
    untilPause: async (signal) => {
      // Input during the wait moves the end: keys at 1000 and 1400 hold it until 2100, not 1700.
      while (!signal?.aborted && performance.now() < lastAt + pause) {
        await delay(lastAt + pause - performance.now(), signal);
      }
    },
  };
});
