/*
 * Wraps a function so that the signal in its last argument gives way to one that also follows the
 * time limit and the close.
 */
import { gracefulApplicationCloseSignalInjectionToken } from "#core/application/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { withTimeToLiveInjectionToken } from "./contracts.ts";

export const withTimeToLiveInjectable = provide(
  withTimeToLiveInjectionToken,
  (di) =>
    <Arguments extends readonly unknown[], Outcome>(
      toBeLimited: (...args: [...Arguments, AbortSignal]) => Outcome,
      { timeoutMs }: { readonly timeoutMs: number },
    ) =>
    (...args: [...Arguments, AbortSignal]) => {
      // Made anew for each call, so the time counts from the call and not from the wrapping.
      const signal = AbortSignal.any([
        args.at(-1) as AbortSignal,
        AbortSignal.timeout(timeoutMs),
        di.inject(gracefulApplicationCloseSignalInjectionToken),
      ]);

      return toBeLimited(...(args.with(-1, signal) as typeof args));
    },
);
