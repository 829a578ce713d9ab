/*
 * Turns a controlled timeout into a promise that a signal can end early. An abort resolves it too,
 * so callers have to ask the signal which of the two happened.
 */
import { provide } from "#core/container/injectable.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { delayInjectionToken, setControlledTimeoutInjectionToken } from "./contracts.ts";

export const delayInjectable = provide(
  delayInjectionToken,
  (di) => (milliseconds, signal) =>
    new Promise((resolve) => {
      if (signal?.aborted) {
        resolve();

        return;
      }

      const cancel = di.inject(setControlledTimeoutInjectionToken)(() => {
        // Otherwise a long-lived signal would gather a listener from each finished delay.
        stopListening?.();
        resolve();
      }, milliseconds);

      const stopListening =
        signal &&
        onAbort(signal, () => {
          cancel();
          resolve();
        });
    }),
);
