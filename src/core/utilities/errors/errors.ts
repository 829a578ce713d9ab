import { isObject } from "#core/utilities/values/defined.ts";
import {
  type Guard,
  hasOptionalTypedProperty,
  isBoolean,
  isNumber,
  isString,
} from "#core/utilities/values/guards.ts";
import { toPlainWords } from "./plain-words.ts";

/** An error, or the plain object that is left of one from another process. */
export type ErrorObject = {
  readonly name: string;
  readonly message: string;
  readonly cause?: unknown;
};

export const isErrorObject: Guard<ErrorObject> = (value): value is ErrorObject =>
  isObject(value) &&
  "name" in value &&
  "message" in value &&
  isString(value.name) &&
  isString(value.message);

/** The message of an error, and the text of anything else. */
export const getMessageOfError = (error: unknown): string =>
  isErrorObject(error) ? toPlainWords(error.message) : String(error);

/** The name of an error, such as "TypeError", and the basic type of anything else. */
export const kindOfError = (error: unknown): string =>
  isErrorObject(error) ? error.name : typeof error;

/** The error of what is cancelled, which is no failure: `formatError` writes nothing of it. */
export const createAbortError = (): Error =>
  Object.assign(new Error("aborted"), { name: "AbortError" });

/** True also for an error that an abort error has caused, and for a list that holds one. */
export const isAbortError = (error: unknown): boolean => {
  if (Array.isArray(error)) {
    return error.some(isAbortError);
  }

  return (
    isObject(error) &&
    (("name" in error && error.name === "AbortError") ||
      ("cause" in error && isAbortError(error.cause)))
  );
};

/** Errors of the operating system, such as those of files and sockets. */
export type ErrnoException = ErrorObject & {
  readonly code: string | undefined;
  readonly path: string | undefined;
  readonly syscall: string | undefined;
  readonly errno: number | undefined;
};

export const isErrnoException: Guard<ErrnoException> = (error): error is ErrnoException =>
  isErrorObject(error) &&
  hasOptionalTypedProperty(error, "code", isString) &&
  hasOptionalTypedProperty(error, "path", isString) &&
  hasOptionalTypedProperty(error, "syscall", isString) &&
  hasOptionalTypedProperty(error, "errno", isNumber);

/** Errors of programs that ran, and ended badly. */
export type ExecException = ErrorObject & {
  readonly cmd: string | undefined;
  readonly killed: boolean | undefined;
  /** `null` for a program that ended by itself. */
  readonly signal: string | null | undefined;
  readonly code: number | undefined;
};

const isSignal: Guard<string | null> = (value) => value === null || isString(value);

export const isExecException: Guard<ExecException> = (error): error is ExecException =>
  isErrorObject(error) &&
  hasOptionalTypedProperty(error, "cmd", isString) &&
  hasOptionalTypedProperty(error, "killed", isBoolean) &&
  hasOptionalTypedProperty(error, "signal", isSignal) &&
  hasOptionalTypedProperty(error, "code", isNumber);

export const isExecFileException = (error: unknown): error is ErrnoException & ExecException =>
  isErrnoException(error) && isExecException(error);

/** Errors of HTTP requests, with the answer if there was one. */
export type RequestError = ErrorObject & {
  readonly statusCode: number | undefined;
  readonly failed: boolean | undefined;
  readonly timedOut: boolean | undefined;
  readonly error: string | undefined;
  readonly response: object | undefined;
};

export const isRequestError: Guard<RequestError> = (error): error is RequestError =>
  isErrorObject(error) &&
  hasOptionalTypedProperty(error, "statusCode", isNumber) &&
  hasOptionalTypedProperty(error, "failed", isBoolean) &&
  hasOptionalTypedProperty(error, "timedOut", isBoolean) &&
  hasOptionalTypedProperty(error, "error", isString) &&
  hasOptionalTypedProperty(error, "response", isObject);
