import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { AnyFunction } from "#core/utilities/values/types.ts";

const deferred = new WeakMap<Promise<AnyFunction>, AnyFunction>();

/**
 * Lets a function be called that is yet to come: `deferAwait(di.inject(deletePodInjectable))(pod)`. A
 * promise always gives the same function, so that views can tell that nothing has changed.
 */
export const deferAwait = <Arguments extends readonly unknown[], Outcome>(
  promised: Promise<(...args: Arguments) => Outcome>,
): ((...args: Arguments) => Promise<Awaited<Outcome>>) =>
  getOrInsertWith(
    deferred,
    promised,
    () =>
      async (...args: Arguments) =>
        (await promised)(...args),
  );
