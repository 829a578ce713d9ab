/*
 * Wraps runnables so that one which takes longer than the threshold is logged and reported as
 * telemetry while it goes on running. A timer starts with the run and is cancelled when the run
 * ends, whether it succeeds or fails. The runnable is neither stopped nor changed in its outcome.
 */
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  type AnyRunnableToken,
  runnableDecoratorInjectionToken,
} from "#core/run-many/contracts.ts";
import { sendTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";

export const millisecondsToBeSlowInjectable = getInjectable({
  id: "milliseconds-to-be-slow",
  causesSideEffects: true,
  instantiate: () => 20_000,
});

/**
 * One instance serves a runnable id and token together, while each run sets a timer of its own.
 */
export const slowRunnableLoggingAndTelemetryDecoratorInjectable = getInjectable({
  id: "slow-runnable-logging-and-telemetry-decorator",
  injectionToken: runnableDecoratorInjectionToken,
  lifecycle: getKeyedSingletonLifecycleForObject<{ runnableId: string; token: AnyRunnableToken }>()(
    "runnableId",
    "token",
  )(),
  instantiate: (di, { runnableId, token }) => {
    const logWarning = di.inject(logWarningInjectionToken);
    const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);
    const millisecondsToBeSlow = di.inject(millisecondsToBeSlowInjectable);
    const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);

    const tell = withOrphanPromiseFor("tell-of-slow-runnable")(async () => {
      // Logged before any sender is awaited, so the warning is there even if a sender fails.
      logWarning(`Slow runnable encountered: "${runnableId}" (${token.id})`);

      for (const sendTelemetryEvent of di.injectMany(sendTelemetryEventInjectionToken)) {
        (await sendTelemetryEvent)({
          name: "performance-warning",
          action: "slow-runnable-encountered",
          userInteraction: false,
          params: { runnable: runnableId, run: token.id },
        });
      }
    });

    return (run) => (parameter) => {
      // Set before the run, so that a runnable which throws at once still finds a timer to cancel.
      const cancel = setControlledTimeout(tell, millisecondsToBeSlow);

      try {
        // `Promise.resolve` lets a plain return value have `finally` too, which passes result or
        // rejection on.
        return Promise.resolve(run(parameter)).finally(cancel);
      } catch (error) {
        // Not as a rejection, which a synchronous run would not see.
        cancel();
        throw error;
      }
    };
  },
});
