import { getInjectable2 } from "#core/container/injectable.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { delayInjectionToken, setControlledTimeoutInjectionToken } from "./contracts.ts";

export const delayInjectable = getInjectable2({
  id: "delay",
  injectionToken: delayInjectionToken,
  consumptions: [setControlledTimeoutInjectionToken],
  instantiate: (di) => {
    const getSetTimeout = di.inject(setControlledTimeoutInjectionToken);

    return () => (milliseconds, signal) =>
      new Promise((resolve) => {
        if (signal?.aborted) {
          resolve();

          return;
        }

        const cancel = getSetTimeout()(() => {
          stopListening?.();
          resolve();
        }, milliseconds);

        const stopListening =
          signal &&
          onAbort(signal, () => {
            cancel();
            resolve();
          });
      });
  },
});
