import type { ValuesAndErrors } from "#core/utilities/results/result.ts";
import {
  isPromiseSettledFulfilled,
  isPromiseSettledRejected,
} from "#core/utilities/values/guards.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

/**
 * `Outcome` as it is had when it follows from `Source`: a promise of it when that is a promise. What
 * is not known (`unknown`, `any`) counts as a plain value.
 */
export type Following<Source, Outcome> = unknown extends Source
  ? Outcome
  : Extract<Source, PromiseLike<unknown>> extends never
    ? Outcome
    : Exclude<Source, PromiseLike<unknown>> extends never
      ? Promise<Outcome>
      : MaybePromise<Outcome>;

/** True for the platform's own promises only. */
export const isPromise = (value: unknown): value is Promise<unknown> => value instanceof Promise;

export const awaitAll = <Value>(promises: readonly MaybePromise<Value>[]): Promise<Value[]> =>
  Promise.all(promises);

/**
 * The first answer in the order of the list, once all have settled. Who fails gives no answer, and
 * neither does `undefined`.
 */
export const firstAnswerOf = async <Answer>(
  promises: readonly MaybePromise<Answer | undefined>[],
): Promise<Answer | undefined> =>
  promise
    .fromAllSettled(await Promise.allSettled(promises))
    .values.find((answer) => answer !== undefined);

export const promise = {
  /** Parts what `Promise.allSettled` gives into values and errors. */
  fromAllSettled: <Value>(
    outcomes: readonly PromiseSettledResult<Value>[],
  ): ValuesAndErrors<Value, unknown> => ({
    values: outcomes.filter(isPromiseSettledFulfilled).map(({ value }) => value),
    errors: outcomes.filter(isPromiseSettledRejected).map(({ reason }) => reason),
  }),
};
