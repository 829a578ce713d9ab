import { comparer, computed, createAtom, type IComputedValue, observable, runInAction } from "mobx";

type AsyncComputed<Value> = {
  readonly value: IComputedValue<Value>;
  readonly pending: IComputedValue<boolean>;
  /** Has a fresh value fetched. */
  readonly invalidate: () => void;
};

type Options<Value, Pending = Value> = {
  /** Runs again when an observable changes that it has read before its first `await`. */
  readonly getValueFromObservedPromise: () => Promise<Value>;
  /** What `value` shows while a newer one is on its way. */
  readonly betweenUpdates?: "show-pending-value" | "show-latest-value";
  readonly equals?: (left: Value | Pending, right: Value | Pending) => boolean;
};

/**
 * The observable value of an asynchronous function:
 *
 *     const releases = asyncComputed({
 *       getValueFromObservedPromise: () => listReleases(selectedNamespace.get()),
 *       valueWhenPending: [],
 *     });
 */
export const asyncComputed = (({
  getValueFromObservedPromise,
  valueWhenPending,
  betweenUpdates = "show-pending-value",
  equals = comparer.default,
}: Options<unknown> & { readonly valueWhenPending?: unknown }): AsyncComputed<unknown> => {
  const invalidation = createAtom("invalidate");
  const latest = observable.box({ run: 0, value: valueWhenPending }, { deep: false });
  let lastRun = 0;

  /** The number of the run under way. It stays alive, for else each reading would start a run. */
  const currentRun = computed(
    () => {
      invalidation.reportObserved();
      lastRun += 1;
      const run = lastRun;

      // A rejection stays unhandled on purpose: so it is reported.
      void getValueFromObservedPromise().then((value) => {
        if (run === lastRun) {
          runInAction(() => latest.set({ run, value }));
        }
      });

      return run;
    },
    { name: "computed-promise-for-async-computed", keepAlive: true },
  );

  const pending = computed(() => currentRun.get() !== latest.get().run);

  const value = computed(
    () =>
      pending.get() && betweenUpdates === "show-pending-value"
        ? valueWhenPending
        : latest.get().value,
    { name: "computed-promise-result-for-async-computed", equals },
  );

  return { value, pending, invalidate: () => invalidation.reportChanged() };
}) as {
  <Value>(options: Options<Value> & { readonly valueWhenPending: Value }): AsyncComputed<Value>;
  <Value, Pending = undefined>(
    options: Options<Value, Pending> & { readonly valueWhenPending?: Pending },
  ): AsyncComputed<Value | Pending>;
};
