/*
 * Counts long tasks in a window and reports the count to telemetry every half hour and once more
 * when the application closes. The lifecycle waits for the decision whether monitoring is enabled,
 * then starts the tracker and an interval; the sender reads the tracker's count, reports it and
 * sets it back to zero. The count lives in the tracker's closure, so lifecycle and sender must be
 * given the same tracker. The decision is read once: signing in or changing the telemetry setting
 * later neither starts nor stops a run.
 */
import { round } from "es-toolkit";
import { computed, type IComputedValue } from "mobx";
import { ostrelIdDecodedTokenInjectionToken } from "#core/account/contracts.ts";
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { isProductionInjectable } from "#core/platform/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import {
  isTelemetryEnabledInjectionToken,
  isTelemetryEnabledReactiveInjectionToken,
  tellTelemetryInjectionToken,
} from "#core/telemetry/contracts.ts";
import { setControlledIntervalInjectionToken } from "#core/timers/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";

/**
 * A task of exactly 200 ms counts as slow. The interval is half an hour: 1_800_000 / 60_000 = 30
 * minutes.
 */
export const performanceMonitoringConfig = {
  SLOW_THRESHOLD_MS: 200,
  REPORT_INTERVAL_MS: 1_800_000,
};

/** Whether this user's windows count what makes them stand still. */
export const isPerformanceMonitoringEnabledInjectionToken = getServiceInjectionToken<
  Promise<IComputedValue<boolean>>
>("is-performance-monitoring-enabled");

export const isPerformanceMonitoringEnabledInjectable = provide(
  isPerformanceMonitoringEnabledInjectionToken,
  async (di) => {
    // A setting that can't be loaded counts as off.
    await di.inject(isTelemetryEnabledInjectionToken)().catch(noop);
    const isProduction = di.inject(isProductionInjectable);
    const isTelemetryEnabled = di.inject(isTelemetryEnabledReactiveInjectionToken);
    const claims = di.inject(ostrelIdDecodedTokenInjectionToken);

    // All three must hold, and missing claims switch monitoring off like a disabled setting does.
    // Being computed, it gives the present state of setting and claims at each get.
    return computed(() => isProduction && isTelemetryEnabled.get() && claims.get() !== undefined);
  },
);

/** Counts the tasks that have kept the page from answering its user. */
export const rendererPerformanceTrackerInjectable = make("renderer-performance-tracker", (di) => {
  let slowTaskCount = 0;
  let observer: PerformanceObserver | undefined;

  // Leaves the count alone, so that a last report can still read it once the observer is gone.
  const stop = () => {
    observer?.disconnect();
    observer = undefined;
  };

  const reset = () => {
    slowTaskCount = 0;
  };

  return {
    start: () => {
      // A second start begins afresh. Without this the old observer would go on adding to the same
      // count as the new one, and tasks would count twice.
      if (observer) {
        stop();
        reset();
      }

      try {
        // Entries come in batches, so each call adds the number of those at or above the
        // threshold: 120, 200 and 450 ms add 2.
        observer = new PerformanceObserver((tasks) => {
          slowTaskCount += tasks
            .getEntries()
            .filter(
              ({ duration }) => duration >= performanceMonitoringConfig.SLOW_THRESHOLD_MS,
            ).length;
        });
        // Long tasks are reported from about 50 ms on, hence the filter above. Without buffered
        // entries, tasks from before the start stay out.
        observer.observe({ type: "longtask", buffered: false });
      } catch (error) {
        // The observer is already assigned if observe is what threw, so it has to be cleared. The
        // error goes no further than the log: the count stays at 0 and the reports go on.
        observer = undefined;
        di.inject(logErrorInjectionToken)("Failed to start renderer performance tracker:", error);
      }
    },
    stop,
    getSlowTaskCount: () => slowTaskCount,
    reset,
  };
});

export const sendRendererPerformanceDataInjectable = make(
  "send-renderer-performance-data",
  (di) => {
    const { getSlowTaskCount, reset } = di.inject(rendererPerformanceTrackerInjectable);
    const tellTelemetry = di.inject(tellTelemetryInjectionToken);

    return (sessionDuration: number, reportReason: "interval" | "app-close") => {
      const slowTaskCount = getSlowTaskCount();

      // Times 1000 turns tasks per millisecond into tasks per second, rounded to two places: 36
      // tasks in 1_800_000 ms give 36_000 / 1_800_000 = 0.02. A duration of 0 gives 0, as dividing
      // by it would yield no usable number.
      tellTelemetry({
        name: "performance-monitoring",
        action: "report",
        userInteraction: false,
        params: {
          slowTaskCount,
          frequency: sessionDuration ? round((slowTaskCount * 1000) / sessionDuration, 2) : 0,
          sessionDuration,
          reportReason,
          timestamp: Date.now(),
        },
      });
      // Each report thus carries the tasks since the one before, and no task is reported twice.
      reset();
    };
  },
);

export const rendererPerformanceMonitoringLifecycleInjectable = make(
  "renderer-performance-monitoring-lifecycle",
  (di) => async () => {
    const isEnabled = await di.inject(isPerformanceMonitoringEnabledInjectionToken);

    // Neither tracker nor interval exists in this case, so the stopper does nothing and no closing
    // report is sent.
    if (!isEnabled.get()) {
      return noop;
    }

    const tracker = di.inject(rendererPerformanceTrackerInjectable);
    const send = di.inject(sendRendererPerformanceDataInjectable);
    const startedAt = Date.now();
    tracker.start();

    const cancel = di.inject(setControlledIntervalInjectionToken)(
      () => send(Date.now() - startedAt, "interval"),
      performanceMonitoringConfig.REPORT_INTERVAL_MS,
    );

    // The order matters: the interval ends first, then the observer, and the last report goes out
    // with a count that can no longer grow.
    return () => {
      cancel();
      tracker.stop();
      send(Date.now() - startedAt, "app-close");
    };
  },
);

export const rendererPerformanceMonitoringBunch = getTemporalStartableStoppable({
  id: "renderer-performance-monitoring",
  getStartAndGetStopper: (di) => di.inject(rendererPerformanceMonitoringLifecycleInjectable),
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
