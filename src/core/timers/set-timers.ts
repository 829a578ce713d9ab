/*
 * Wraps the platform's timers so that starting one gives the function that cancels it, then ties
 * them to the life of the application. The subscribable timeout is the controlled one under
 * another token.
 */
import { getInjectable2, make, provide } from "#core/container/injectable.ts";
import { withAutoDisposeInjectionToken } from "#core/graceful-close/contracts.ts";
import { setSubscribableTimeoutInjectionToken } from "#core/subscribables/contracts.ts";
import {
  type SetTimer,
  setControlledIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "./contracts.ts";

/** Some 25 days. Asked to wait for longer, the platform does not wait at all. */
const longestWait = 2 ** 31 - 1;

/**
 * A longer time is cut down to the longest wait, here and for intervals.
 */
export const setDisposableTimeoutInjectable = make(
  "set-disposable-timeout",
  (): SetTimer => (callback, milliseconds) => {
    const timer = setTimeout(callback, Math.min(milliseconds, longestWait));

    return () => clearTimeout(timer);
  },
);

export const setDisposableIntervalInjectable = make(
  "set-disposable-interval",
  (): SetTimer => (callback, milliseconds) => {
    const timer = setInterval(callback, Math.min(milliseconds, longestWait));

    return () => clearInterval(timer);
  },
);

export const setControlledTimeoutInjectable = provide(setControlledTimeoutInjectionToken, (di) => {
  const setControlled = di.inject(withAutoDisposeInjectionToken)(
    di.inject(setDisposableTimeoutInjectable),
  );

  return (callback, milliseconds) => {
    // What has fired must not be held until the application closes.
    const cancel = setControlled(() => {
      // Cancelling comes first, so that the timer is let go of even if the callback throws. The
      // constant is set by then, as the platform does not call back before the current code has
      // ended.
      cancel();
      callback();
    }, milliseconds);

    return cancel;
  };
});

/**
 * An interval goes on after it has fired, so it is held until it is cancelled or the application
 * closes.
 */
export const setControlledIntervalInjectable = provide(setControlledIntervalInjectionToken, (di) =>
  di.inject(withAutoDisposeInjectionToken)(di.inject(setDisposableIntervalInjectable)),
);

export const setSubscribableTimeoutInjectable = getInjectable2({
  id: "set-subscribable-timeout",
  injectionToken: setSubscribableTimeoutInjectionToken,
  consumptions: [setControlledTimeoutInjectionToken],
  instantiate: (di) => di.inject(setControlledTimeoutInjectionToken),
});
