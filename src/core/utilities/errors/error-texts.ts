import { isObject } from "#core/utilities/values/defined.ts";
import { type ErrorObject, isAbortError, isErrorObject } from "./errors.ts";
import { toPlainWords } from "./plain-words.ts";

/**
 * The message of an error and of what caused it: "Failed to read: ENOENT". Without a cause, what a
 * failed program wrote to its error output says more than the message. Empty for abort errors.
 */
export const formatError = (error: ErrorObject): string => {
  if (isAbortError(error)) {
    return "";
  }

  const message = messageOf(error);
  const cause = formatUnknownError(error.cause);

  if (cause) {
    // Who sums up errors often quotes the first one, too.
    return message.includes(cause) ? message : `${message}: ${cause}`;
  }

  return "stderr" in error && typeof error.stderr === "string" && error.stderr.trim()
    ? error.stderr
    : message;
};

/** Of a host that answers at none of its addresses, only the errors of each have a message. */
const messageOf = (error: ErrorObject) =>
  toPlainWords(error.message) || ("errors" in error ? formatUnknownError(error.errors) : "");

/** The text of whatever was thrown. */
export const formatUnknownError = (error: unknown): string => {
  if (!error) {
    return "";
  }

  if (Array.isArray(error)) {
    return error.map(formatUnknownError).join(", ");
  }

  if (isErrorObject(error)) {
    return formatError({ name: error.name, message: messageOf(error), cause: error.cause });
  }

  return isObject(error) ? formatObject(error) : String(error);
};

/** One line for each, for the details of a message. */
export const formatManyErrors = (errors: readonly ErrorObject[]): string =>
  errors
    .map(formatError)
    .filter(Boolean)
    .flatMap((text) => text.split("\n"))
    .map((line) => `    ${line}`)
    .join("\n");

const formatObject = (value: object): string => {
  try {
    return JSON.stringify(value) ?? Object.prototype.toString.call(value);
  } catch {
    return Object.prototype.toString.call(value);
  }
};
