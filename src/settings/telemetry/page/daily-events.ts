/*
 * Tells the daily telemetry events once when the application has loaded, and again after each
 * period until it closes. Every round asks the registered event getters afresh, so an event
 * carries the values of its own round.
 */
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import {
  dailyTelemetryEventInjectionToken,
  tellTelemetryInjectionToken,
} from "#core/telemetry/contracts.ts";
import { setControlledIntervalInjectionToken } from "#core/timers/contracts.ts";

/**
 * 24 × 60 × 60 × 1000 ms, one day. It is injected rather than written into the timer's call, so it
 * can be substituted.
 */
export const dailyEventPeriodMsInjectable = make("daily-event-period-ms", () => 86_400_000);

export const dailyEventsBunch = getTemporalStartableStoppable({
  id: "daily-events",
  tags: [applicationWindowOnly],
  getStartAndGetStopper: (di) => () => {
    const tellTelemetry = di.inject(tellTelemetryInjectionToken);

    const tellAll = di.inject(withOrphanPromiseForInjectionToken)("daily-events")(async () => {
      // The getters are awaited together before the first event is told: if one of them can't be
      // made, the round tells nothing.
      for (const getEvent of await Promise.all(di.injectMany(dailyTelemetryEventInjectionToken))) {
        tellTelemetry(getEvent());
      }
    });

    // The first round doesn't wait for the interval, so a session shorter than a day is counted
    // too.
    tellAll();

    return di.inject(setControlledIntervalInjectionToken)(
      tellAll,
      di.inject(dailyEventPeriodMsInjectable),
    );
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
