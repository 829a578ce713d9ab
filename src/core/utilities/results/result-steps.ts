import { pipeline } from "#core/utilities/functions/pipeline.ts";
import { type Following, isPromise } from "#core/utilities/promises/promises.ts";
import { type ErrorOf, type Result, result, type ValueOf } from "./result.ts";
import { orResultLast } from "./result-last.ts";

/** A Result, or a promise of it where a function was called that gave a promise. */
type ResultAfter<Outcome, Value, Failure> =
  Result<Value, Failure> | Following<Outcome, Result<Value, Failure>>;

type PlainOf<Outcome> = Exclude<Outcome, Result<unknown>>;

/** Goes on with the value of an ok Result. The mapper gives a Result, or just the next value. */
export const onOkResult =
  <Value, Next>(mapper: (value: Value) => Next) =>
  <Failure>(given: Result<Value, Failure>) =>
    (given.isOk
      ? pipeline(mapper(given.value), (next) => (result.isResult(next) ? next : result.ok(next)))
      : given) as ResultAfter<
      Next,
      PlainOf<Awaited<Next>> | ValueOf<Awaited<Next>>,
      Failure | ErrorOf<Awaited<Next>>
    >;

/** Goes on with the error of a failed Result. The mapper gives a Result, or just the next error. */
export const onErrorResult =
  <Failure, Next>(mapper: (error: Failure) => Next) =>
  <Value>(given: Result<Value, Failure>) =>
    (given.isOk
      ? given
      : pipeline(mapper(given.error), (next) =>
          result.isResult(next) ? next : result.error(next),
        )) as ResultAfter<
      Next,
      Value | ValueOf<Awaited<Next>>,
      PlainOf<Awaited<Next>> | ErrorOf<Awaited<Next>>
    >;

export const tapOnOkResult =
  <Value>(...sideEffects: readonly ((value: Value) => unknown)[]) =>
  <Failure>(given: Result<Value, Failure>): Result<Value, Failure> => {
    for (const sideEffect of sideEffects) {
      result.onOk(sideEffect)(given);
    }

    return given;
  };

export const tapOnErrorResult =
  <Failure>(...sideEffects: readonly ((error: Failure) => unknown)[]) =>
  <Value>(given: Result<Value, Failure>): Result<Value, Failure> => {
    for (const sideEffect of sideEffects) {
      result.onError(sideEffect)(given);
    }

    return given;
  };

/** Unlike `tapOnOkResult`, waits for the side effect when that gives a promise. */
export const resultTapOk: {
  <Value, Outcome>(
    sideEffect: (value: Value) => Outcome,
  ): <Failure>(given: Result<Value, Failure>) => ResultAfter<Outcome, Value, Failure>;
  <Value, Failure, Outcome>(
    given: Result<Value, Failure>,
    sideEffect: (value: Value) => Outcome,
  ): ResultAfter<Outcome, Value, Failure>;
} = orResultLast((given: Result<unknown>, sideEffect: (value: unknown) => unknown) => {
  const outcome = given.isOk && sideEffect(given.value);

  return isPromise(outcome) ? outcome.then(() => given) : given;
});

/** The values of all, or the first error. */
export const resultFlatten = <Value, Failure>(
  results: readonly Result<Value, Failure>[],
): Result<readonly Value[], Failure> =>
  results.find(result.isError) ?? result.ok(results.filter(result.isOk).map(({ value }) => value));
