/*
 * Measures runs with two decorators that share one profile per token. The decorator of each
 * runnable writes its outcome there when it settles, and the one around the whole run reads the
 * profile afterwards and logs a report. Outcomes already told are remembered, so a later report
 * holds only what is new or has not finished.
 */
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  getKeyedSingletonLifecycleForObject,
} from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import {
  type AnyRunnableToken,
  runManyDecoratorInjectionToken,
  runnableDecoratorInjectionToken,
} from "../contracts.ts";
import { formatReport } from "./format-report.ts";
import { type TimingOutcome, withTimingInjectable } from "./with-timing.ts";

/** How each runnable of a token went when it was last run. */
export const performanceProfileOfRunnablesInjectable = getInjectable({
  id: "performance-profile-of-runnables",
  lifecycle: getKeyedSingletonLifecycle<AnyRunnableToken>(),
  // Kept per token, so that both decorators get the same map. A runnable that runs again, for
  // another parameter, replaces its earlier outcome.
  instantiate: (_di, _token: AnyRunnableToken) => new Map<string, TimingOutcome>(),
});

export const withProfilingForRunnableInjectable = getInjectable({
  id: "with-profiling-for-runnable",
  injectionToken: runnableDecoratorInjectionToken,
  lifecycle: getKeyedSingletonLifecycleForObject<{ runnableId: string; token: AnyRunnableToken }>()(
    "runnableId",
    "token",
  )(),
  instantiate: (di, { runnableId, token }) => {
    const profile = di.inject(performanceProfileOfRunnablesInjectable, token);

    // Called only once the run has settled, so a runnable that never started or still runs has no
    // entry.
    return di.inject(withTimingInjectable)((outcome) => profile.set(runnableId, outcome));
  },
});

export const withProfilingForRunManyInjectable = getInjectable({
  id: "with-profiling-for-run-many",
  injectionToken: runManyDecoratorInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<AnyRunnableToken>(),
  instantiate: (di, token) => {
    const profile = di.inject(performanceProfileOfRunnablesInjectable, token);
    const logInfo = di.inject(logInfoInjectionToken);
    // Holds the outcome objects and not the ids: a runnable that ran again has a new object and is
    // reported again.
    const reported = new WeakSet<TimingOutcome>();
    // A run must not fail because its report does, as for a runnable that can't be made.
    const withOrphanPromise = di.inject(withOrphanPromiseForInjectionToken)("report-run");

    return di.inject(withTimingInjectable)(
      withOrphanPromise((run: TimingOutcome) => {
        // What an earlier run has done does not run again in a later one.
        const runnables = di
          .injectManyWithMeta(token)
          .map(({ meta: { id } }) => ({ id, outcome: profile.get(id) }))
          .filter(({ outcome }) => !outcome || !reported.has(outcome));

        logInfo(formatReport({ tokenId: token.id, run, runnables }));

        // Comes after the log, so if making the report throws, these outcomes are still unreported
        // for the next run.
        for (const outcome of profile.values()) {
          reported.add(outcome);
        }
      }),
    );
  },
});
