import {
  type IComputedValue,
  type IObservableValue,
  isBoxedObservable,
  isComputed as isComputedValue,
} from "mobx";

type Readable<Value> = IComputedValue<Value> | IObservableValue<Value>;
export type MaybeReactive<Value> = Value | Readable<Value>;

/** What reading `Given` gives. */
type Read<Given> = Given extends Readable<infer Value> ? Value : Given;

export const isComputed = (value: unknown): value is IComputedValue<unknown> =>
  isComputedValue(value);

/** For what is given either as it is, or as a computed value or observable box. */
export const maybeGet = <Given>(given: Given): Read<Given> =>
  (isComputed(given) || isBoxedObservable(given) ? given.get() : given) as Read<Given>;
