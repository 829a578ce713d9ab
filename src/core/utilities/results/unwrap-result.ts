import { pipeline } from "#core/utilities/functions/pipeline.ts";
import type { Following } from "#core/utilities/promises/promises.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { OkResult, Result, ValueOf } from "./result.ts";

/** The value of an ok Result; the error of another is thrown as it stands. */
export const unwrapResult = <Value>(given: Result<Value>): Value => {
  if (!given.isOk) {
    throw given.error;
  }

  return given.value;
};

export const assertOkResult: (given: Result<unknown>) => asserts given is OkResult<unknown> = (
  given,
) => {
  unwrapResult(given);
};

export const unwrapResultOr = <Value, Fallback>(
  given: Result<Value> | null | undefined,
  fallback: Fallback,
): Value | Fallback => (given?.isOk ? given.value : fallback);

export const unwrapResultOrWith =
  <Fallback>(fallback: Fallback) =>
  <Value>(given: Result<Value> | null | undefined): Value | Fallback =>
    unwrapResultOr(given, fallback);

export const unwrapResultOrUndefined = unwrapResultOrWith(undefined);

/** The function with its errors thrown, or its promise rejecting, in place of a Result. */
export const withThrownErrors =
  <Arguments extends readonly unknown[], Outcome extends MaybePromise<Result<unknown>>>(
    toBeDecorated: (...args: Arguments) => Outcome,
  ) =>
  (...args: Arguments) =>
    pipeline(toBeDecorated(...args), unwrapResult) as Following<Outcome, ValueOf<Awaited<Outcome>>>;
