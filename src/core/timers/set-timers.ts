import { getInjectable2 } from "#core/container/injectable.ts";
import { withAutoDisposeInjectionToken } from "#core/graceful-close/contracts.ts";
import { setSubscribableTimeoutInjectionToken } from "#core/subscribables/contracts.ts";
import {
  type SetTimer,
  setControlledIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "./contracts.ts";

/** Some 25 days. Asked to wait for longer, the platform does not wait at all. */
const longestWait = 2 ** 31 - 1;

export const setDisposableTimeoutInjectable = getInjectable2({
  id: "set-disposable-timeout",
  instantiate: () => (): SetTimer => (callback, milliseconds) => {
    const timer = setTimeout(callback, Math.min(milliseconds, longestWait));

    return () => clearTimeout(timer);
  },
});

export const setDisposableIntervalInjectable = getInjectable2({
  id: "set-disposable-interval",
  instantiate: () => (): SetTimer => (callback, milliseconds) => {
    const timer = setInterval(callback, Math.min(milliseconds, longestWait));

    return () => clearInterval(timer);
  },
});

export const setControlledTimeoutInjectable = getInjectable2({
  id: "set-controlled-timeout",
  injectionToken: setControlledTimeoutInjectionToken,
  consumptions: [withAutoDisposeInjectionToken],
  instantiate: (di) => {
    const getWithAutoDispose = di.inject(withAutoDisposeInjectionToken);
    const getSetTimeout = di.inject(setDisposableTimeoutInjectable);

    return () => {
      const setControlled = getWithAutoDispose()(getSetTimeout());

      return (callback, milliseconds) => {
        // What has fired must not be held until the application closes.
        const cancel = setControlled(() => {
          cancel();
          callback();
        }, milliseconds);

        return cancel;
      };
    };
  },
});

export const setControlledIntervalInjectable = getInjectable2({
  id: "set-controlled-interval",
  injectionToken: setControlledIntervalInjectionToken,
  consumptions: [withAutoDisposeInjectionToken],
  instantiate: (di) => {
    const getWithAutoDispose = di.inject(withAutoDisposeInjectionToken);
    const getSetInterval = di.inject(setDisposableIntervalInjectable);

    return () => getWithAutoDispose()(getSetInterval());
  },
});

export const setSubscribableTimeoutInjectable = getInjectable2({
  id: "set-subscribable-timeout",
  injectionToken: setSubscribableTimeoutInjectionToken,
  consumptions: [setControlledTimeoutInjectionToken],
  instantiate: (di) => di.inject(setControlledTimeoutInjectionToken),
});
