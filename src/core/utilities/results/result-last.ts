import type { AnyFunction } from "#core/utilities/values/types.ts";

/**
 * Lets a function that takes a Result first be called without it too, which gives a function of the
 * Result: `map(found, toName)` and `map(toName)(found)` are the same.
 */
export const orResultLast =
  (operation: AnyFunction): AnyFunction =>
  (...args: readonly unknown[]) =>
    args.length < operation.length
      ? (given: unknown) => operation(given, ...args)
      : operation(...args);
