import { identity } from "es-toolkit";
import { isDefined } from "#core/utilities/values/defined.ts";

/** A value that counts as true in a condition. */
export type Truthy<Value> = Exclude<Value, false | 0 | 0n | "" | null | undefined>;

/** The iterables that give `Items` when each is asked for one item. */
type Iterables<Items extends readonly unknown[]> = {
  readonly [Index in keyof Items]: Iterable<Items[Index]>;
};

export function* newEmpty<Item = never>(): Iterable<Item> {}

export function* map<Item, Mapped>(
  items: Iterable<Item>,
  mapper: (item: Item) => Mapped,
): Iterable<Mapped> {
  for (const item of items) {
    yield mapper(item);
  }
}

export function filter<Item, Kept extends Item>(
  items: Iterable<Item>,
  predicate: (item: Item) => item is Kept,
): Iterable<Kept>;
export function filter<Item>(
  items: Iterable<Item>,
  predicate: (item: Item) => unknown,
): Iterable<Item>;
export function* filter<Item>(items: Iterable<Item>, predicate: (item: Item) => unknown) {
  for (const item of items) {
    if (predicate(item)) {
      yield item;
    }
  }
}

const isTruthy = <Value>(value: Value): value is Value & Truthy<Value> => Boolean(value);

/** The values that the mapper gives, without `false`, 0, empty texts and missing values. */
export const filterMap = <Item, Mapped>(
  items: Iterable<Item>,
  mapper: (item: Item) => Mapped,
): Iterable<Truthy<Mapped>> => filter(map(items, mapper), isTruthy);

/** The values that the mapper gives, without missing ones. */
export const filterMapStrict = <Item, Mapped>(
  items: Iterable<Item>,
  mapper: (item: Item) => Mapped,
): Iterable<NonNullable<Mapped>> => filter(map(items, mapper), isDefined);

export function* flatMap<Item, Mapped>(
  items: Iterable<Item>,
  mapper: (item: Item) => Iterable<Mapped>,
): Iterable<Mapped> {
  for (const item of items) {
    yield* mapper(item);
  }
}

/** `flatMap` that skips whatever counts as false: items, what the mapper gives, and its elements. */
export const filterFlatMap = <Item, Mapped>(
  items: Iterable<Item>,
  mapper: (item: Truthy<Item>) => Iterable<Mapped> | false | null | undefined,
): Iterable<Truthy<Mapped>> =>
  filter(
    flatMap(filter(items, isTruthy), (item) => mapper(item) || []),
    isTruthy,
  );

export function* concat<Items extends readonly unknown[]>(
  ...iterables: Iterables<Items>
): Iterable<Items[number]> {
  for (const items of iterables) {
    yield* items;
  }
}

/** The first items, at most `count` of them. The rest stays unread. */
export function* take<Item>(items: Iterable<Item>, count: number): Iterable<Item> {
  let left = count;

  if (left <= 0) {
    return;
  }

  for (const item of items) {
    yield item;
    left -= 1;

    if (left <= 0) {
      return;
    }
  }
}

/** Puts a separator of its own between each two neighbours. */
export function* intersperseWith<Item, Separator>(
  items: Iterable<Item>,
  makeSeparator: () => Separator,
): Iterable<Item | Separator> {
  let isFirst = true;

  for (const item of items) {
    if (!isFirst) {
      yield makeSeparator();
    }

    yield item;
    isFirst = false;
  }
}

export const intersperse = <Item, Separator>(
  items: Iterable<Item>,
  separator: Separator,
): Iterable<Item | Separator> => intersperseWith(items, () => separator);

/** `intersperseWith` without the missing items, and so without separators around them. */
export const intersperseFilterWith = <Item, Separator>(
  items: Iterable<Item>,
  makeSeparator: () => Separator,
): Iterable<NonNullable<Item> | Separator> =>
  intersperseWith(filterMapStrict(items, identity), makeSeparator);

/** Each distinct item with the number of times it occurs. */
export function* counts<Item>(items: Iterable<Item>): Iterable<[item: Item, count: number]> {
  const counted = new Map<Item, number>();

  for (const item of items) {
    counted.set(item, (counted.get(item) ?? 0) + 1);
  }

  yield* counted;
}

/** The first items of all iterables, then the second ones, as far as the shortest goes. */
export function* zip<Items extends readonly unknown[]>(
  ...iterables: Iterables<Items>
): Iterable<Items> {
  const iterators = iterables.map((items) => items[Symbol.iterator]());

  try {
    while (iterators.length > 0) {
      const steps = iterators.map((iterator) => iterator.next());

      if (steps.some((step) => step.done)) {
        return;
      }

      yield steps.map((step) => step.value) as unknown as Items;
    }
  } finally {
    for (const iterator of iterators) {
      iterator.return?.();
    }
  }
}
