/*
 * Turns an iterable into one result, a lookup or a run of side effects. `nth` and `some` return
 * from inside their loops, which also closes the iterator, and `first`, `find` and `every` get
 * their early stop from them. The other functions read to the end, so an endless iterable would
 * keep them running for good. Filtering and counting are left to the lazy generators of the steps
 * module.
 */
import { counts, filter, map } from "./iteration-steps.ts";

export const nth = <Item>(items: Iterable<Item>, index: number): Item | undefined => {
  let position = 0;

  for (const item of items) {
    if (position === index) {
      return item;
    }

    position += 1;
  }

  return undefined;
};

export const first = <Item>(items: Iterable<Item>): Item | undefined => nth(items, 0);

export const find: {
  <Item, Found extends Item>(
    items: Iterable<Item>,
    predicate: (item: Item) => item is Found,
  ): Found | undefined;
  <Item>(items: Iterable<Item>, predicate: (item: Item) => unknown): Item | undefined;
} = <Item>(items: Iterable<Item>, predicate: (item: Item) => unknown) =>
  first(filter(items, predicate));

export const some = <Item>(items: Iterable<Item>, predicate: (item: Item) => unknown): boolean => {
  for (const item of items) {
    if (predicate(item)) {
      return true;
    }
  }

  return false;
};

/**
 * Stops at the first item that fails, and is true for no items at all.
 */
export const every = <Item>(items: Iterable<Item>, predicate: (item: Item) => unknown): boolean =>
  !some(items, (item) => !predicate(item));

export const forEach = <Item>(items: Iterable<Item>, action: (item: Item) => unknown): void => {
  for (const item of items) {
    action(item);
  }
};

export const reduce = <Item, Reduced>(
  items: Iterable<Item>,
  reducer: (reduced: Reduced, item: Item) => Reduced,
  initial: Reduced,
): Reduced => {
  let reduced = initial;

  for (const item of items) {
    reduced = reducer(reduced, item);
  }

  return reduced;
};

export const join = (items: Iterable<unknown>, separator: string): string =>
  [...items].join(separator);

/** How many times each item occurs, by its text. */
export const countBy = (items: Iterable<unknown>): Record<string, number> =>
  Object.fromEntries(counts(map(items, String)));

/**
 * Deals the items out by a field, one list for each of the values given:
 *
 *     const [users, groups] = iter.nFircate(subjects, "kind", ["User", "Group"]);
 */
export const nFircate = <
  Item,
  Field extends keyof Item,
  const Parts extends readonly Item[Field][],
>(
  items: Iterable<Item>,
  field: Field,
  parts: Parts,
): { -readonly [Index in keyof Parts]: (Item & { readonly [Name in Field]: Parts[Index] })[] } => {
  const lists = new Map<Item[Field], Item[]>(parts.map((part) => [part, []]));

  // The map keeps one list per distinct value: `["User", "User"]` gives size 1 for 2 parts. The
  // result would then be shorter than its tuple type promises.
  if (lists.size < parts.length) {
    throw new TypeError("Duplicate parts entries");
  }

  for (const item of items) {
    // Items whose field has none of the given values are dropped.
    lists.get(item[field])?.push(item);
  }

  return [...lists.values()] as never;
};
