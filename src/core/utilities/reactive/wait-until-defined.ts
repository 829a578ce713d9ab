import { autorun, runInAction } from "mobx";
import { createAbortError } from "#core/utilities/errors/errors.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isDefined, noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { Reactive } from "./reactive.ts";

type Source<Value> = (() => Value) | Reactive<Value>;
type Options = { readonly signal?: AbortSignal | undefined };

/**
 * The first value that is not missing. With options it comes as a Result, which an abort turns into
 * an error:
 *
 *     const cluster = await waitUntilDefined(() => clusters.get(id), { signal: AbortSignal.timeout(10_000) });
 */
export const waitUntilDefined = (async (source: Source<unknown>, options?: Options) => {
  const { promise, resolve, reject } = Promise.withResolvers<unknown>();

  const stopReading = autorun(() => {
    try {
      const value = typeof source === "function" ? source() : source.get();

      if (isDefined(value)) {
        resolve(options ? result.ok(value) : value);
      }
    } catch (error) {
      reject(error);
    }
  });

  const stopListening = options?.signal
    ? onAbort(options.signal, () => resolve(result.error(createAbortError())))
    : noop;

  try {
    return await promise;
  } finally {
    stopReading();
    stopListening();
  }
}) as {
  <Value>(source: Source<Value>): Promise<NonNullable<Value>>;
  <Value>(source: Source<Value>, options: Options): Promise<Result<NonNullable<Value>, Error>>;
};

/** Calls back once, with the first value that is not missing. Gives the function that calls it off. */
export const onceDefined = <Value>(
  getValue: () => Value,
  callback: (value: NonNullable<Value>) => unknown,
): Disposer =>
  autorun((reaction) => {
    const value = getValue();

    if (isDefined(value)) {
      reaction.dispose();
      runInAction(() => callback(value));
    }
  });
