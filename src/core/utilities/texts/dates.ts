import dayjs from "dayjs";

/** As Go programs such as Helm print it: "2027-01-31 14:05:09.123456789 +0200 EET". */
const timeOfGo = /^(\S+) (\S+) ([+-]\d{4}) \S+$/;

/** Writes a moment in the reader's own time zone, or "--" for what is no date. */
export const formatLocalDate = (date: Date | string | number, locale?: string): string => {
  // The library would take nothing for the present moment.
  const moment = dayjs(
    typeof date === "string" ? date.replace(timeOfGo, "$1T$2$3") : new Date(date),
  );

  return moment.isValid()
    ? moment.toDate().toLocaleString(locale, {
        year: "numeric",
        month: "short",
        day: "2-digit",
        hour: "numeric",
        minute: "2-digit",
        second: "2-digit",
        timeZoneName: "short",
      })
    : "--";
};
