import { gracefulApplicationCloseSignalInjectionToken } from "#core/application/contracts.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { withTimeToLiveInjectionToken } from "./contracts.ts";

export const withTimeToLiveInjectable = getInjectable2({
  id: "with-time-to-live",
  injectionToken: withTimeToLiveInjectionToken,
  consumptions: [gracefulApplicationCloseSignalInjectionToken],
  instantiate: (di) => {
    const getCloseSignal = di.inject(gracefulApplicationCloseSignalInjectionToken);

    return () =>
      <Arguments extends readonly unknown[], Outcome>(
        toBeLimited: (...args: [...Arguments, AbortSignal]) => Outcome,
        { timeoutMs }: { readonly timeoutMs: number },
      ) =>
      (...args: [...Arguments, AbortSignal]) => {
        const signal = AbortSignal.any([
          args.at(-1) as AbortSignal,
          AbortSignal.timeout(timeoutMs),
          getCloseSignal(),
        ]);

        return toBeLimited(...(args.with(-1, signal) as typeof args));
      };
  },
});
