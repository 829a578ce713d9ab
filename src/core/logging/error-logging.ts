/*
 * Offers two decorators that log the failures of a function as errors, while its callers still get
 * them. One logs each failure with a message made for the call, the other only failures of an
 * unexpected class.
 */
import { provide } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { errorIs, withDecoratorFor } from "#core/utilities/functions/decorators.ts";
import {
  logErrorInjectionToken,
  withErrorLoggingForInjectionToken,
  withErrorLoggingUnlessInjectionToken,
} from "./contracts.ts";

export const withErrorLoggingForInjectable = provide(withErrorLoggingForInjectionToken, (di) => {
  const logError = di.inject(logErrorInjectionToken);

  return <Known extends readonly unknown[]>(getMessage: (...args: Known) => string) =>
    withDecoratorFor({
      // The message is made only after a failure, from the arguments of that call. The error
      // follows as data.
      tapCatch: (error, args: Known) => logError(getMessage(...args), error),
    });
});

export const withErrorLoggingUnlessInjectable = provide(
  withErrorLoggingUnlessInjectionToken,
  (di) => {
    const logError = di.inject(logErrorInjectionToken);

    return (errorClass) =>
      withDecoratorFor({
        tapCatch: (error) => {
          // With RangeError expected, a TypeError is logged; with TypeError expected, it is left
          // to the callers.
          if (!errorIs(errorClass)(error)) {
            logError(`[UNEXPECTED ERROR]: ${formatUnknownError(error)}`, error);
          }
        },
      });
  },
);
