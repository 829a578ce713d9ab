/*
 * Writes moments as texts, either as a day with a time or as what is left until then. Both take
 * the current time from one function that also reads a clock of one second, so MobX reactions that
 * use the texts run again as time passes.
 */
import dayjs from "dayjs";
import { make, provide } from "#core/container/injectable.ts";
import { computedIntervalInjectionToken } from "#core/timers/contracts.ts";
import { toCounted } from "#core/utilities/texts/counted.ts";
import {
  formatAsExactTimeInjectionToken,
  formatAsRelativeTimeInjectionToken,
} from "./contracts.ts";

/** The time by now. Observers are told of it every second. */
export const getNowInjectable = make("get-now", (di) => () => {
  // The clock stands still while nobody observes it.
  di.inject(computedIntervalInjectionToken, 1_000).get();

  return Date.now();
});

export const formatAsExactTimeInjectable = provide(
  formatAsExactTimeInjectionToken,
  (di) => (time) => {
    // The days are those of the time zone that the given time is in.
    const now = di.inject(getNowInjectable)();

    if (time.isSame(now, "day")) {
      return time.format("[Today at] h:mm A");
    }

    // The last millisecond of the day before the given one: if that day is today, the given time
    // is tomorrow.
    const dayBefore = time.startOf("day").subtract(1, "millisecond");

    return time.format(
      dayBefore.isSame(now, "day") ? "[Tomorrow at] h:mm A" : "DD/MM/YYYY [at] h:mm A",
    );
  },
);

const write = (count: number, unit: string) => count > 0 && toCounted(count, unit);

export const formatAsRelativeTimeInjectable = provide(
  formatAsRelativeTimeInjectionToken,
  (di) => (time) => {
    const milliseconds = time ? dayjs(time).valueOf() - di.inject(getNowInjectable)() : 0;

    // Negated so that NaN, which a time that cannot be parsed leads to, ends here as well.
    if (!(milliseconds > 0)) {
      return "N/A";
    }

    const seconds = Math.floor(milliseconds / 1_000);
    const minutes = Math.floor(seconds / 60);
    const hours = Math.floor(minutes / 60);
    const days = Math.floor(hours / 24);

    if (seconds === 0) {
      return "In less than 1 second";
    }

    // Units at zero become false and are filtered out: 3907 seconds give 1 hour and 5 minutes, and
    // the 7 seconds are dropped.
    return [
      "In",
      hours > 0 && "about",
      write(days, "day"),
      write(hours % 24, "hour"),
      days === 0 && write(minutes % 60, "minute"),
      hours === 0 && write(seconds % 60, "second"),
    ]
      .filter(Boolean)
      .join(" ");
  },
);
