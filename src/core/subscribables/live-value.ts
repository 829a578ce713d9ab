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
  /** While the source runs. What it brings after it was stopped has no effect. */
  let run: { stop: Disposer; isPending: boolean } | undefined;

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
    const ownRun = { stop: noop as Disposer, isPending: true };
    run = ownRun;

    const arrive = (reader: { readonly get: () => Value }) => {
      if (ownRun === run) {
        ownRun.isPending = false;
        runInAction(() => latest.set(reader));
        firstValue?.resolve(value);
      }
    };

    const fail = (error: unknown) => {
      if (ownRun === run) {
        ownRun.isPending = false;

        if (!hasValue()) {
          rejectFirstValue(error);
        }
      }
    };

    try {
      if ("derive" in source) {
        const derivation = source.derive();
        derivation.ready.then(() => arrive(derivation.value), fail);
        ownRun.stop = derivation.stop;
      } else {
        ownRun.stop = source.start({ push: (pushed) => arrive({ get: () => pushed }), fail });
      }
    } catch (error) {
      fail(error);
      run = undefined;
    }
  };

  const stop = () => {
    const stopped = run;
    run = undefined;
    stopped?.stop();
  };

  const refresh = () => {
    if ("refresh" in source) {
      source.refresh?.();
    }
  };

  return {
    refresh,

    /** Starts the source, or has a failed one try again. */
    ensureValue: () => {
      // Asked for before anything starts: what fails at once has to reject it.
      const value = getFirstValue();

      if (!run) {
        start();
      } else if (!run.isPending && !hasValue()) {
        // It has failed. What is derived starts anew, anything else is asked again.
        if ("derive" in source) {
          stop();
          start();
        } else {
          run.isPending = true;
          refresh();
        }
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
