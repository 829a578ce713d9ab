import dayjs from "dayjs";
import { observable } from "mobx";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";

/** As Go programs such as Helm print it: "2027-01-31 14:05:09.123456789 +0200 EET". */
const timeOfGo = /^(\S+) (\S+) ([+-]\d{4}) \S+$/;

/** The time zone in which the user wants to read dates. Without it, that is the one of his computer. */
export const timeZoneOfDates = observable.box<string>();

const formats = new Map<string, Intl.DateTimeFormat>();

/** Lists write thousands of dates, and making a format takes a hundred times as long as using it. */
const getFormat = (locale: string | undefined) => {
  const timeZone = timeZoneOfDates.get();

  return getOrInsertWith(
    formats,
    // A format keeps its time zone, which the reader may leave.
    `${locale} ${timeZone ?? new Date().getTimezoneOffset()}`,
    () =>
      new Intl.DateTimeFormat(locale, {
        timeZone,
        year: "numeric",
        month: "short",
        day: "2-digit",
        hour: "numeric",
        minute: "2-digit",
        second: "2-digit",
        timeZoneName: "short",
      }),
  );
};

/** Writes a moment in the reader's own time zone, or "--" for what is no date. */
export const formatLocalDate = (date: Date | string | number, locale?: string): string => {
  // The library would take nothing for the present moment.
  const moment = dayjs(
    typeof date === "string" ? date.replace(timeOfGo, "$1T$2$3") : new Date(date),
  );

  return moment.isValid() ? getFormat(locale).format(moment.toDate()) : "--";
};
