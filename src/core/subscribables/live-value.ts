import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { Source } from "./types.ts";

/** The value of a source, which runs from when a value is first asked for to `end`. */
export const createLiveValue = <Value>(name: string, source: Source<Value>) => {
  const latest = observable.box<{ readonly get: () => Value } | undefined>(undefined, {
    deep: false,
  });
  let firstValue: PromiseWithResolvers<IComputedValue<Value>> | undefined;
  let stopSource: Disposer | undefined;
  let isPending = false;
  /** What a source brings after it was stopped has no effect. */
  let generation = 0;

  const hasValue = () => asNonReactive(latest) !== undefined;

  const value = computed(() => {
    const reader = latest.get();

    if (!reader) {
      throw new Error(
        `Tried to read subscribable "${name}" before its first value arrived. Await the subscription's value promise, which resolves once it has one.`,
      );
    }

    return reader.get();
  });

  const getFirstValue = () => {
    if (!firstValue) {
      firstValue = Promise.withResolvers();
      // Not every subscriber waits for it.
      firstValue.promise.catch(noop);

      if (hasValue()) {
        firstValue.resolve(value);
      }
    }

    return firstValue.promise;
  };

  const rejectFirstValue = (error: unknown) => {
    firstValue?.reject(error);
    firstValue = undefined;
  };

  const start = () => {
    const ownGeneration = generation;

    const arrive = (reader: { readonly get: () => Value }) => {
      if (ownGeneration === generation) {
        isPending = false;
        runInAction(() => latest.set(reader));
        firstValue?.resolve(value);
      }
    };

    const fail = (error: unknown) => {
      if (ownGeneration === generation) {
        isPending = false;

        if (!hasValue()) {
          rejectFirstValue(error);
        }
      }
    };

    isPending = true;

    try {
      if ("derive" in source) {
        const derivation = source.derive();
        derivation.ready.then(() => arrive(derivation.value), fail);
        stopSource = derivation.stop;
      } else {
        stopSource = source.start({ push: (pushed) => arrive({ get: () => pushed }), fail });
      }
    } catch (error) {
      fail(error);
    }
  };

  const stop = () => {
    generation += 1;
    stopSource?.();
    stopSource = undefined;
    isPending = false;
  };

  const refresh = () => {
    if ("refresh" in source) {
      source.refresh?.();
    }
  };

  /** After a failure that left no value. */
  const tryAgain = () => {
    if ("derive" in source) {
      stop();
      start();
    } else {
      isPending = true;
      refresh();
    }
  };

  return {
    refresh,

    /** Starts the source, or has a failed one try again. */
    ensureValue: () => {
      // Asked for before anything starts: what fails at once has to reject it.
      const value = getFirstValue();

      if (!stopSource) {
        start();
      } else if (!hasValue() && !isPending) {
        tryAgain();
      }

      return value;
    },

    end: () => {
      stop();
      rejectFirstValue(
        new Error(`Subscribable "${name}" went idle before its first value arrived.`),
      );
      runInAction(() => latest.set(undefined));
    },
  };
};
