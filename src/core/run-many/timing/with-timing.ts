/*
 * Measures a run by reading the clock before it and again when it succeeds or fails, then hands
 * the outcome to a callback. The clock is an injectable of its own, so that it can be overridden.
 */
import { getInjectable, make } from "#core/container/injectable.ts";
import { withDecoratorFor } from "#core/utilities/functions/decorators.ts";
import type { RunDecorator } from "../contracts.ts";

export type TimingOutcome = { readonly resolved: boolean; readonly elapsedMs: number };

export const getCurrentMillisecondsInjectable = getInjectable({
  id: "get-current-milliseconds",
  causesSideEffects: true,
  instantiate: () => () => performance.now(),
});

/** Decorates a run to tell how it went and how long it took. */
export const withTimingInjectable = make("with-timing", (di) => {
  const getCurrentMilliseconds = di.inject(getCurrentMillisecondsInjectable);

  return (tell: (outcome: TimingOutcome) => void): RunDecorator =>
    (run) =>
    (parameter) => {
      const start = getCurrentMilliseconds();
      // The time is read when the inner function is called, not here. Rounding keeps two decimals:
      // 30.123 becomes 30.12.
      const tellFor = (resolved: boolean) => () =>
        tell({
          resolved,
          elapsedMs: Math.round((getCurrentMilliseconds() - start) * 100) / 100,
        });

      return withDecoratorFor({ tapAfter: tellFor(true), tapCatch: tellFor(false) })(run)(
        parameter,
      );
    };
});
