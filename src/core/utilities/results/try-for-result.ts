import { pipeline } from "#core/utilities/functions/pipeline.ts";
import type { Following } from "#core/utilities/promises/promises.ts";
import { isPromiseLike } from "#core/utilities/values/guards.ts";
import { type Result, result } from "./result.ts";
import { onErrorResult } from "./result-steps.ts";

type Known<Value> = unknown extends Value ? unknown : Value;

type Tried<Outcome, Failure = unknown> = Following<
  Outcome,
  Result<Known<Awaited<Outcome>>, Failure>
>;

/**
 * Turns what a function throws into an error Result where one of the predicates holds for it. Any
 * other error passes.
 *
 *     const readFileIfThere = withTryForResultUnless(isMissingFile)(readFile);
 */
export const withTryForResultUnless =
  (...predicates: readonly ((error: unknown) => boolean)[]) =>
  <Arguments extends readonly unknown[], Outcome>(
    toBeDecorated: (...args: Arguments) => Outcome,
  ) => {
    const toErrorResult = (error: unknown) => {
      if (predicates.some((isExpected) => isExpected(error))) {
        return result.error(error);
      }

      throw error;
    };

    const decorated = (...args: Arguments) => {
      try {
        const outcome = toBeDecorated(...args);

        return isPromiseLike(outcome)
          ? Promise.resolve(outcome).then(result.ok, toErrorResult)
          : result.ok(outcome);
      } catch (error) {
        return toErrorResult(error);
      }
    };

    return Object.assign(decorated as (...args: Arguments) => Tried<Outcome>, {
      __unless: predicates,
    });
  };

/** The function with a Result in place of its value or its error: `withTryForResult(JSON.parse)`. */
export const withTryForResult = withTryForResultUnless(() => true);

/** As `withTryForResult`, with the thrown error made into one that callers know. */
export const withTryForFormalError =
  <Arguments extends readonly unknown[], Outcome, Failure>(
    toBeDecorated: (...args: Arguments) => Outcome,
    toFormal: (error: unknown, args: Arguments) => Failure,
  ) =>
  (...args: Arguments) =>
    pipeline(
      withTryForResult(toBeDecorated)(...args) as Result<unknown>,
      onErrorResult((error) => result.error(toFormal(error, args))),
    ) as Tried<Outcome, Failure>;

export const getFormalError = <Failure>(error: Failure): Failure => error;

export const getFormalErrorResult = result.error;
