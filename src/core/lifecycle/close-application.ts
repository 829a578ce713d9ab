/*
 * Closes the application: it waits a limited time for a start under way, then runs everything
 * registered for closing. One of those runnables aborts the shared signal, so long work that
 * listens to it hears of the close only after that wait.
 */
import {
  closeApplicationInjectionToken,
  gracefulApplicationCloseSignalInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { runManyInjectionToken } from "#core/run-many/contracts.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";
import { startUnderWayInjectable } from "./contracts.ts";

/** A start that hangs must not keep the user from quitting. */
const longestWaitForStart = 10_000;

export const closeApplicationInjectable = getInjectable({
  id: "close-application",
  injectionToken: closeApplicationInjectionToken,
  instantiate: (di) => {
    const runOnClosing = di.inject(runManyInjectionToken)(onClosingOfApplicationInjectionToken);
    // This is the object that holds the promise, not the promise itself. It has to be read at the
    // time of closing, since the start may come after this function was made.
    const start = di.inject(startUnderWayInjectable);

    return async () => {
      await waitAtMost(longestWaitForStart, start.promise);
      await runOnClosing();
    };
  },
});

export const gracefulApplicationCloseControllerInjectable = make(
  "graceful-application-close-controller",
  () => new AbortController(),
);

export const gracefulApplicationCloseSignalInjectable = provide(
  gracefulApplicationCloseSignalInjectionToken,
  (di) => di.inject(gracefulApplicationCloseControllerInjectable).signal,
);

export const abortGracefulApplicationCloseSignalOnCloseInjectable = getInjectable({
  id: "abort-graceful-application-close-signal-on-close",
  injectionToken: onClosingOfApplicationInjectionToken,
  instantiate: (di) => ({
    // Aborting a second time changes nothing, as a signal aborts only once.
    run: () => di.inject(gracefulApplicationCloseControllerInjectable).abort(),
  }),
});
