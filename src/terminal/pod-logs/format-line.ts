import type { LogLine } from "./contracts.ts";
import { toPlainText } from "./text-widths.ts";

const hour = 60 * 60 * 1_000;

/** Writes "2026-01-31 10:20:30.123" in the time zone whose minutes ahead of UTC are given for a time. */
export const createTimeFormat = (getMinutesAhead: (milliseconds: number) => number) => {
  // Looking into the rules of time zones takes long for all lines of a log.
  const aheadByHour = new Map<number, number>();

  return (milliseconds: number): string => {
    const key = Math.floor(milliseconds / hour);
    const ahead = aheadByHour.get(key) ?? getMinutesAhead(milliseconds) * 60_000;
    aheadByHour.set(key, ahead);

    return new Date(milliseconds + ahead).toISOString().slice(0, 23).replace("T", " ");
  };
};

export type LineFormat = {
  /** Nothing while times are not shown. */
  readonly formatTime: ((milliseconds: number) => string) | undefined;
  /** How lines say where they come from, if that is not clear. */
  readonly getResourceName: ((line: LogLine) => string) | undefined;
};

export type FormattedContent = {
  readonly timestamp: string | undefined;
  readonly resourceName: string | undefined;
  /** All that the line shows, without colours. */
  readonly formattedMessage: string;
};

export const formatLine = (
  line: LogLine,
  { formatTime, getResourceName }: LineFormat,
): FormattedContent => {
  const timestamp = formatTime?.(line.timestamp.milliseconds);
  const resourceName = getResourceName?.(line);
  const message = toPlainText(line.content);

  return {
    timestamp,
    resourceName,
    formattedMessage:
      timestamp || resourceName
        ? [timestamp, resourceName, message].filter((part) => part !== undefined).join(" ")
        : message,
  };
};
