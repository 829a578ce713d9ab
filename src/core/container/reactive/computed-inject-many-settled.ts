/*
 * Gives the contributions of a token with promises unwrapped, as computed values. The list with
 * meta is built on `computedInjectManyWithMeta`, and the plain list only strips the meta from it.
 * Each promise gets one observable box, shared through a module-wide map, which is filled when the
 * promise settles and thereby makes the lists recompute.
 */
import {
  computed,
  type IComputedValue,
  type IObservableValue,
  observable,
  runInAction,
} from "mobx";
import { getFeature } from "#core/container/features/feature.ts";
import type { Alias, Factory } from "../alias.ts";
import type { WithMeta } from "../di.ts";
import { provide } from "../injectable.ts";
import { getInjectionToken } from "../injection-token.ts";
import { computedInjectManyWithMetaInjectionToken } from "./computed-inject-many.ts";

type Settled<F extends Factory> = Awaited<ReturnType<F>>;

/** As `computedInjectManyWithMeta`, with promises replaced by their values once they are there. */
export const computedInjectManySettledWithMetaInjectionToken = getInjectionToken<
  <F extends Factory>(
    token: Alias<F>,
    ...args: Parameters<F>
  ) => IComputedValue<WithMeta<Settled<F>>[]>
>({ id: "computed-inject-many-settled-with-meta" });

export const computedInjectManySettledInjectionToken = getInjectionToken<
  <F extends Factory>(token: Alias<F>, ...args: Parameters<F>) => IComputedValue<Settled<F>[]>
>({ id: "computed-inject-many-settled" });

/**
 * `undefined` stands for a promise that is still pending.
 */
type Outcome = PromiseSettledResult<unknown> | undefined;

// Weakly, so that the promise of a contribution goes with it.
const outcomes = new WeakMap<Promise<unknown>, IObservableValue<Outcome>>();

/** Nothing until the promise has settled, which whoever reads it reactively then hears of. */
const getOutcome = (promise: Promise<unknown>): Outcome => {
  // The promise itself is the key, so a recomputation that meets the same promise finds its box
  // again and attaches no second handler.
  const existing = outcomes.get(promise);

  if (existing) {
    return existing.get();
  }

  // Without `deep: false`, MobX would turn a plain object or array in the box into an observable
  // copy.
  const outcome = observable.box<Outcome>(undefined, { deep: false });
  outcomes.set(promise, outcome);
  // `allSettled` fulfils even when the promise rejects, so a rejection ends up in the box and not
  // as an unhandled one. The callback runs later, outside any action, hence `runInAction`.
  void Promise.allSettled([promise]).then(([settled]) => runInAction(() => outcome.set(settled)));

  return outcome.get();
};

const computedInjectManySettledWithMetaInjectable = provide(
  computedInjectManySettledWithMetaInjectionToken,
  (di) => {
    const computedInjectManyWithMeta = di.inject(computedInjectManyWithMetaInjectionToken);

    return (token, ...args) => {
      const contributions = computedInjectManyWithMeta(token, ...args);

      const getSettled = ({ instance, meta }: WithMeta<unknown>): WithMeta<unknown>[] => {
        if (!(instance instanceof Promise)) {
          return [{ instance, meta }];
        }

        const outcome = getOutcome(instance);

        if (outcome?.status === "rejected") {
          // One rejected contribution makes the whole list throw when it is read, also if the
          // others have settled.
          throw outcome.reason;
        }

        // This tests the outcome and not its value, so a promise of `undefined` still gives an
        // entry. A pending one gives an empty array, which `flatMap` drops: `"plain"` and a
        // pending promise give one entry, and two after it resolves.
        return outcome ? [{ instance: outcome.value, meta }] : [];
      };

      return computed(() => contributions.get().flatMap(getSettled)) as never;
    };
  },
);

const computedInjectManySettledInjectable = provide(
  computedInjectManySettledInjectionToken,
  (di) => {
    const computedInjectManySettledWithMeta = di.inject(
      computedInjectManySettledWithMetaInjectionToken,
    );

    return (token, ...args) => {
      const contributions = computedInjectManySettledWithMeta(token, ...args);

      return computed(() => contributions.get().map(({ instance }) => instance));
    };
  },
);

export const computedInjectManySettledFeature = getFeature({
  id: "computed-inject-many-settled",
  register: (di) =>
    di.register(computedInjectManySettledWithMetaInjectable, computedInjectManySettledInjectable),
});
