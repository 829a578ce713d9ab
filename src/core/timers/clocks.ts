/*
 * Gives the current time as MobX values that tick only while they are observed. The clocks of a
 * minute and of a day are the general one, injected with a fixed period.
 */
import { computed, observable, onBecomeObserved, onBecomeUnobserved, runInAction } from "mobx";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  computedDayIntervalInjectionToken,
  computedIntervalInjectionToken,
  computedMinuteIntervalInjectionToken,
  setControlledIntervalInjectionToken,
} from "./contracts.ts";

export const computedIntervalInjectable = getInjectable2({
  id: "computed-interval",
  injectionToken: computedIntervalInjectionToken,
  consumptions: [setControlledIntervalInjectionToken],
  instantiate: (di) => {
    const getSetInterval = di.inject(setControlledIntervalInjectionToken);

    return (milliseconds) => {
      const time = observable.box(Date.now());
      const refresh = () => runInAction(() => time.set(Date.now()));
      let stop: Disposer | undefined;

      // The box still holds the time of its creation or last tick, so it is refreshed before the
      // interval starts. Otherwise observers would see an old time for up to a whole period.
      onBecomeObserved(time, () => {
        refresh();
        stop = getSetInterval()(refresh, milliseconds);
      });
      onBecomeUnobserved(time, () => stop?.());

      // Observing this observes the box, which starts the interval, while the box itself stays out
      // of reach of writers.
      return computed(() => time.get());
    };
  },
});

export const computedMinuteIntervalInjectable = provide(
  computedMinuteIntervalInjectionToken,
  (di) => di.inject(computedIntervalInjectionToken, 60_000),
);

export const computedDayIntervalInjectable = provide(computedDayIntervalInjectionToken, (di) =>
  di.inject(computedIntervalInjectionToken, 24 * 60 * 60_000),
);
