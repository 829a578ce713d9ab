import {
  computed,
  type IComputedValue,
  type IObservableValue,
  isBoxedObservable,
  isComputed as isComputedValue,
  observable,
  runInAction,
} from "mobx";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";

/** A computed value or an observable box. */
export type Reactive<Value> = IComputedValue<Value> | IObservableValue<Value>;
export type MaybeReactive<Value> = Value | Reactive<Value>;

/** What reading `Given` gives. */
type Read<Given> = Given extends Reactive<infer Value> ? Value : Given;

export const isComputed = (value: unknown): value is IComputedValue<unknown> =>
  isComputedValue(value);

/** The value of what is given either as it is, or as a computed value or observable box. */
export const maybeGet = <Given>(given: Given): Read<Given> =>
  (isComputed(given) || isBoxedObservable(given) ? given.get() : given) as Read<Given>;

/** The current value, for readers that are not to be told of the next one. */
export const asNonReactive = <Value>(reactive: Reactive<Value>): Value =>
  runInAction(() => reactive.get());

/** What a list holds now, for as long as it does. What joins it later is left out. */
export const withoutLaterOnes = <Item>(
  list: Reactive<readonly Item[]>,
  getIdentity: (item: Item) => unknown = (item) => item,
): IComputedValue<readonly Item[]> => {
  const present = new Set(asNonReactive(list).map(getIdentity));

  return computed(() => list.get().filter((item) => present.has(getIdentity(item))));
};

/** Whether any of them holds. */
export const computedOr = (...conditions: readonly Reactive<unknown>[]): IComputedValue<boolean> =>
  computed(() => conditions.some((condition) => condition.get()));

/** Whether all of them hold. */
export const computedAnd = (...conditions: readonly Reactive<unknown>[]): IComputedValue<boolean> =>
  computed(() => conditions.every((condition) => condition.get()));

const reactivePromises = new WeakMap<object, IComputedValue<unknown>>();

/**
 * The value of a promise, `undefined` until it is there. The same promise always gives the same
 * computed value.
 */
export const asReactive = <Value>(promise: PromiseLike<Value>) =>
  getOrInsertWith(reactivePromises, promise, () => {
    const box = observable.box<Value | undefined>(undefined, { deep: false });

    // A rejection stays unhandled on purpose: so it is reported, which nobody else might do.
    void promise.then((value) => runInAction(() => box.set(value)));

    return computed(() => box.get());
  }) as IComputedValue<Value | undefined>;
