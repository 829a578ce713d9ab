import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import { withAutoDisposeInjectionToken } from "#core/graceful-close/contracts.ts";
import { setSubscribableTimeoutInjectionToken } from "#core/subscribables/contracts.ts";
import {
  type SetTimer,
  setControlledIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "./contracts.ts";

/** Some 25 days. Asked to wait for longer, the platform does not wait at all. */
const longestWait = 2 ** 31 - 1;

export const setDisposableTimeoutInjectable = getInjectable({
  id: "set-disposable-timeout",
  instantiate: (): SetTimer => (callback, milliseconds) => {
    const timer = setTimeout(callback, Math.min(milliseconds, longestWait));

    return () => clearTimeout(timer);
  },
});

export const setDisposableIntervalInjectable = getInjectable({
  id: "set-disposable-interval",
  instantiate: (): SetTimer => (callback, milliseconds) => {
    const timer = setInterval(callback, Math.min(milliseconds, longestWait));

    return () => clearInterval(timer);
  },
});

export const setControlledTimeoutInjectable = getInjectable({
  id: "set-controlled-timeout",
  injectionToken: setControlledTimeoutInjectionToken,
  instantiate: (di) => {
    const setControlled = di.inject(withAutoDisposeInjectionToken)(
      di.inject(setDisposableTimeoutInjectable),
    );

    return (callback, milliseconds) => {
      // What has fired must not be held until the application closes.
      const cancel = setControlled(() => {
        cancel();
        callback();
      }, milliseconds);

      return cancel;
    };
  },
});

export const setControlledIntervalInjectable = getInjectable({
  id: "set-controlled-interval",
  injectionToken: setControlledIntervalInjectionToken,
  instantiate: (di) =>
    di.inject(withAutoDisposeInjectionToken)(di.inject(setDisposableIntervalInjectable)),
});

export const setSubscribableTimeoutInjectable = getInjectable2({
  id: "set-subscribable-timeout",
  injectionToken: setSubscribableTimeoutInjectionToken,
  consumptions: [setControlledTimeoutInjectionToken],
  instantiate: (di) => di.inject(setControlledTimeoutInjectionToken),
});
