import { getInjectable2 } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { isAbortError } from "#core/utilities/errors/errors.ts";
import { withOrphanPromiseForInjectionToken } from "./contracts.ts";

export const withOrphanPromiseForInjectable = getInjectable2({
  id: "with-orphan-promise-for",
  injectionToken: withOrphanPromiseForInjectionToken,
  consumptions: [logErrorInjectionToken],
  instantiate: (di) => {
    const getLogError = di.inject(logErrorInjectionToken);

    return () =>
      (workId) =>
      <Arguments extends readonly unknown[]>(work: (...args: Arguments) => unknown) =>
      (...args: Arguments) => {
        Promise.try(() => work(...args)).catch((error: unknown) => {
          if (!isAbortError(error)) {
            getLogError()(`[ORPHAN-PROMISE]: "${workId}" failed`, error);
          }
        });
      };
  },
});
