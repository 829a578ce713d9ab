import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

type SetTimer = (callback: () => void, milliseconds: number) => Disposer;

const createDebounce =
  (setTimer: SetTimer) =>
  <Arguments extends readonly unknown[], Outcome>(
    toBeDebounced: (...args: Arguments) => Outcome,
    milliseconds = 0,
  ) => {
    let waiting: PromiseWithResolvers<Awaited<Outcome>> | undefined;
    let cancel: Disposer | undefined;

    return (...args: Arguments): Promise<Awaited<Outcome>> => {
      waiting ??= Promise.withResolvers();
      const { promise, resolve } = waiting;

      cancel?.();
      cancel = setTimer(() => {
        waiting = undefined;
        resolve(Promise.try(toBeDebounced, ...args));
      }, milliseconds);

      return promise;
    };
  };

const debounces = new WeakMap<SetTimer, ReturnType<typeof createDebounce>>();

/**
 * Calls a function only once it has not been asked for a while. Whoever asked in the meantime gets
 * the outcome of that one call, which is made with the last arguments:
 *
 *     const search = debouncePromiseFor(setControlledTimeout)(searchCharts, 300);
 */
export const debouncePromiseFor = (setTimer: SetTimer) =>
  getOrInsertWith(debounces, setTimer, () => createDebounce(setTimer));
