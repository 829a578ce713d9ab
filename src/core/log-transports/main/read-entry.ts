import { inspect } from "node:util";
import { isPlainObject, omit, partition } from "es-toolkit";
import type { LogEntry } from "#core/logging/contracts.ts";
import { type ErrorObject, isErrorObject } from "#core/utilities/errors/errors.ts";
import { toPrintable } from "#core/utilities/texts/printable.ts";
import { isDefined } from "#core/utilities/values/defined.ts";

type LoggedError = ErrorObject & {
  readonly stack: string;
  readonly code?: unknown;
  readonly errors?: unknown;
};

const isLoggedError = (value: unknown): value is LoggedError =>
  isErrorObject(value) && "stack" in value && typeof value.stack === "string";

type ReadEntry = {
  /** With the values that the caller gave for placeholders such as "%s", or beside everything else. */
  readonly message: string;
  readonly errors: readonly LoggedError[];
  /** Those of the records that the caller gave. */
  readonly fields: Readonly<Record<string, unknown>>;
};

/** Sorts what was logged by how it is shown. */
export const readEntry = ({ message, data }: LogEntry): ReadEntry => {
  // As windows send it: errors, wherever they are, without the requests that libraries put into them.
  const left = data.map(toPrintable);
  const filled = message.replace(/%[sdifjoO]/g, (placeholder) =>
    left.length > 0 ? toText(left.shift()) : placeholder,
  );
  const [errors, others] = partition(left, isLoggedError);
  const [records, values] = partition(others, isPlainObject);

  return {
    message: showControls([filled, ...values.map(toText)].join(" ")),
    errors: errors.map((error) => ({ ...error, stack: showControls(error.stack) })),
    fields: Object.assign({}, ...errors.map(codeOf), ...records),
  };
};

/** What clusters and programs have answered could otherwise command the terminal that shows the logs. */
const showControls = (text: string) =>
  text.replace(/(?!\r\n)[^\P{Cc}\t\n]/gu, (control) => inspect(control).slice(1, -1));

/** On one line. Texts stay as they are. */
export const toText = (value: unknown) =>
  typeof value === "string"
    ? value
    : inspect(value, { breakLength: Infinity, compact: true, depth: 4 });

/** The causes of an error, one after the other: the stack of errors, and anything else as it is. */
export const causesOf = ({ cause, errors }: LoggedError): readonly unknown[] =>
  // Of a host that answers at none of its addresses, only the errors of each tell why.
  [cause, ...[errors].flat()].filter(isDefined).flatMap((each) => {
    if (isLoggedError(each)) {
      return [each.stack, ...causesOf(each)];
    }

    // Answers to requests are long, and may hold secrets.
    return [isPlainObject(each) ? omit(each, ["response"]) : each];
  });

const codeOf = ({ code }: LoggedError) => (code === undefined ? {} : { code });
