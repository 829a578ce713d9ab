import { orderBy as sortByCriteria } from "es-toolkit";
import { coerce, rcompare } from "semver";

/** The outcome of a comparison, told of its first value: `Ordering.LESS` is -1, and `Ordering[-1]` is "LESS". */
export const Ordering = {
  LESS: -1,
  EQUAL: 0,
  GREATER: 1,
  "-1": "LESS",
  0: "EQUAL",
  1: "GREATER",
} as const;

export type Ordering = -1 | 0 | 1;
export type Direction = "asc" | "desc";

export const sortCompare = <Value>(left: Value, right: Value): Ordering => {
  if (left < right) {
    return Ordering.LESS;
  }

  return left === right ? Ordering.EQUAL : Ordering.GREATER;
};

/** Turns an ascending ordering round where the direction is "desc". */
export const rectifyOrdering = (ordering: Ordering, direction: Direction): Ordering =>
  // Taken from 0, for -0 is not the same as `Ordering.EQUAL` to everybody.
  direction === "desc" ? ((0 - ordering) as Ordering) : ordering;

/** `pods.toSorted(byValue((pod) => pod.restarts))` */
export const byValue =
  <Item>(toNumber: (item: Item) => number) =>
  (left: Item, right: Item): number =>
    toNumber(left) - toNumber(right);

/**
 * Sorts a copy by a field, or by what a function makes of each item. Equal items keep their order.
 *
 *     orderBy("name", "asc")(pods)
 */
export const orderBy: {
  <Field extends PropertyKey>(
    field: Field,
    direction: Direction,
  ): <Item extends { readonly [Name in Field]?: unknown }>(items: readonly Item[]) => Item[];
  <Item extends object>(
    toValue: (item: Item) => unknown,
    direction: Direction,
  ): (items: readonly Item[]) => Item[];
} =
  (criterion: PropertyKey | ((item: never) => unknown), direction: Direction) =>
  <Item extends object>(items: readonly Item[]) =>
    sortByCriteria(items, [criterion as keyof Item], [direction]);

/** Sorts a copy by what a function makes of each item: `getSorted(pods, getAge, "desc")` */
export const getSorted = <Item extends object>(
  items: readonly Item[],
  toValue: (item: Item) => unknown,
  direction: Direction,
): Item[] => orderBy(toValue, direction)(items);

type Versioned = { readonly version: string };

/** Newest first. What has no version to be read, such as "latest", follows by its text. */
export const sortBySemverVersion = <Item extends Versioned>(items: readonly Item[]): Item[] =>
  items
    .map((item) => ({ item, version: coerce(item.version, { loose: true }) }))
    .sort((left, right) => {
      if (left.version && right.version) {
        return rcompare(left.version, right.version);
      }

      if (left.version || right.version) {
        return left.version ? Ordering.LESS : Ordering.GREATER;
      }

      return sortCompare(left.item.version, right.item.version);
    })
    .map(({ item }) => item);
