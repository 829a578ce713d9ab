import type { MaybePromise } from "./types.ts";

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
