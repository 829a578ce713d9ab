/*
 * Repeats a call until its result is ok, is an abort error or comes from the last attempt, and
 * pauses after each other failure. The options are checked first, so a bad one rejects the promise
 * before anything is called. A call that rejects is not repeated, as only results are looked at.
 */
import { invariant } from "es-toolkit";
import { provide } from "#core/container/injectable.ts";
import { createAbortError, isAbortError } from "#core/utilities/errors/errors.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  type BackoffOptions,
  backoffCallerInjectionToken,
  delayInjectionToken,
} from "./contracts.ts";

const withDefaults = ({
  initialTimeout = 1_000,
  scaleFactor = 2,
  maxAttempts = 5,
  ...others
}: BackoffOptions) => {
  invariant(maxAttempts > 0, "maxAttempts must be positive");
  invariant(Number.isInteger(maxAttempts), "maxAttempts must be an integer");
  // NaN fails this comparison too, so the check below is left with infinity.
  invariant(scaleFactor >= 1, "scaleFactor must be greater than or equal to 1");
  invariant(Number.isFinite(scaleFactor), "scaleFactor must be finite");
  invariant(initialTimeout > 0, "initialTimeout must be positive");
  invariant(Number.isInteger(initialTimeout), "initialTimeout must be an integer");

  return { initialTimeout, scaleFactor, maxAttempts, ...others };
};

export const backoffCallerInjectable = provide(
  backoffCallerInjectionToken,
  (di) => async (call, options) => {
    const { initialTimeout, scaleFactor, maxAttempts, onIntermediateError, signal } =
      withDefaults(options);

    for (let attempt = 1; ; attempt += 1) {
      const outcome = await call();

      if (outcome.isOk || isAbortError(outcome.error) || attempt === maxAttempts) {
        return outcome;
      }

      onIntermediateError?.(outcome.error, attempt);
      // With the defaults the pauses are 1000, 2000, 4000 and 8000 milliseconds.
      await di.inject(delayInjectionToken)(initialTimeout * scaleFactor ** (attempt - 1), signal);

      // The delay resolves on an abort too, so only the signal tells whether another attempt may
      // follow.
      if (signal.aborted) {
        return result.error(createAbortError());
      }
    }
  },
);
