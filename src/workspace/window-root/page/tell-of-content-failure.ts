/*
 * Reports an error that kept the window's content from rendering, first to the log, then to the
 * telemetry senders, then to the registered listeners. The returned function is synchronous and
 * awaits none of them.
 */
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { windowContentFailedInjectionToken } from "#core/failures/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { sendErrorTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";

/** The window is empty then, until it is reloaded. */
export const tellOfWindowContentFailureInjectable = make("tell-of-window-content-failure", (di) => {
  const logError = di.inject(logErrorInjectionToken);
  const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);

  return (error: unknown) => {
    logError("[REACT-APPLICATION]: what the window shows failed to render", error);

    // Senders and listeners are looked up when the failure happens, not when this is instantiated.
    for (const send of di.injectMany(sendErrorTelemetryEventInjectionToken)) {
      withOrphanPromiseFor("send-window-content-failure")(send)(error, {
        name: "window",
        action: "content-failed",
        userInteraction: false,
      });
    }

    // Each listener has its own try: one that throws is logged, and those after it are still told.
    for (const tell of di.injectMany(windowContentFailedInjectionToken)) {
      try {
        tell(error);
      } catch (failure) {
        logError("[REACT-APPLICATION]: telling of the failure failed", failure);
      }
    }
  };
});
