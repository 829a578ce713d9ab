/*
 * Formats an entry for log files: ISO time, level and message, then the fields as one object, if
 * there are any.
 */
import type { LogEntry } from "#core/logging/contracts.ts";
import { causesOf, readEntry, toText } from "./read-entry.ts";

/** The line that log files have for an entry. */
export const formatForFile = (entry: LogEntry): string => {
  const { message, errors, fields } = readEntry(entry);
  const stacks = errors
    .flatMap((error) => [error.stack, ...causesOf(error).map((cause) => `Cause: ${toText(cause)}`)])
    .join("\n");
  // As a value within an object, the stacks have their line breaks escaped and add no lines.
  const rest = stacks === "" ? fields : { ...fields, error: stacks };

  return [
    `${new Date(entry.time).toISOString()} ${entry.level}: \t${message}`,
    ...(Object.keys(rest).length > 0 ? [toText(rest)] : []),
  ].join(" ");
};
