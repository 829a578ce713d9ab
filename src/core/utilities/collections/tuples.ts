import { array } from "./lists.ts";

/** A list of `Length` values. */
export type Tuple<
  Value,
  Length extends number,
  Built extends readonly Value[] = [],
> = number extends Length
  ? Value[]
  : Built["length"] extends Length
    ? Built
    : Tuple<Value, Length, [...Built, Value]>;

type Lists<Items extends readonly unknown[]> = { [Index in keyof Items]: Items[Index][] };

/** Makes lists whose length and item types are known. */
export const tuple = {
  /** `tuple.from("a", 1)` is a `[string, number]`, where `["a", 1]` is a list of either. */
  from: <Items extends readonly unknown[]>(...items: Items): Items => items,

  filled: <Length extends number, Value>(length: Length, value: Value) =>
    array.filled(length, value) as Tuple<Value, Length>,

  /** Gives the items side by side as far as the shortest list goes, and ends with what is left of each. */
  *zip<Items extends readonly unknown[]>(
    ...lists: { readonly [Index in keyof Items]: readonly Items[Index][] }
  ): Generator<Items, Lists<Items>, void> {
    const length = lists.length > 0 ? Math.min(...lists.map((list) => list.length)) : 0;

    for (let index = 0; index < length; index += 1) {
      yield lists.map((list) => list[index]) as unknown as Items;
    }

    return lists.map((list) => list.slice(length)) as Lists<Items>;
  },
};
