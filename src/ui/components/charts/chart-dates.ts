/*
 * Gives Chart.js its arithmetic and formatting of times by overriding its date adapter with
 * Day.js. Times go in and out as milliseconds since the epoch, and the `formats` below serve where
 * a chart names none of its own.
 */
import { _adapters, type TimeUnit } from "chart.js";
import dayjs, { type ManipulateType, type OpUnitType, type QUnitType } from "dayjs";

const formats: Readonly<Record<TimeUnit | "datetime", string>> = {
  datetime: "MMM D, YYYY, h:mm:ss a",
  millisecond: "h:mm:ss.SSS a",
  second: "h:mm:ss a",
  minute: "h:mm a",
  hour: "hA",
  day: "MMM D",
  week: "MMM D, YYYY",
  month: "MMM YYYY",
  quarter: "MMM YYYY",
  year: "YYYY",
};

/** Lets charts reckon with times, which they leave to a library of the application's choice. */
export const lendDatesToCharts = (): void =>
  _adapters._date.override({
    formats: () => formats,
    parse: (value) => {
      const time = dayjs(value as string | number);

      // Null tells the library that the value is no time; NaN would spread into the limits of the
      // axis.
      return time.isValid() ? time.valueOf() : null;
    },
    format: (time, format) => dayjs(time).format(format),
    add: (time, amount, unit) =>
      dayjs(time)
        .add(amount, unit as ManipulateType)
        .valueOf(),
    // Whole units, cut off towards zero: 90 minutes are 1 hour.
    diff: (later, earlier, unit) => dayjs(later).diff(earlier, unit as QUnitType),
    startOf: (time, unit) =>
      dayjs(time)
        .startOf(unit as OpUnitType)
        .valueOf(),
    endOf: (time, unit) =>
      dayjs(time)
        .endOf(unit as OpUnitType)
        .valueOf(),
  });
