/*
 * Runs work without handing its promise back, and logs a failure under the work's id unless it is
 * a cancellation.
 */
import { provide } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { isAbortError } from "#core/utilities/errors/errors.ts";
import { withOrphanPromiseForInjectionToken } from "./contracts.ts";

export const withOrphanPromiseForInjectable = provide(
  withOrphanPromiseForInjectionToken,
  (di) =>
    (workId) =>
    <Arguments extends readonly unknown[]>(work: (...args: Arguments) => unknown) =>
    (...args: Arguments) => {
      // `Promise.try` makes a synchronous throw a rejection too, so one `catch` covers both.
      Promise.try(() => work(...args)).catch((error: unknown) => {
        if (!isAbortError(error)) {
          di.inject(logErrorInjectionToken)(`[ORPHAN-PROMISE]: "${workId}" failed`, error);
        }
      });
    },
);
