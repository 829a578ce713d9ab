import { isDefined } from "#core/utilities/values/defined.ts";

/** False also for a missing value that the list does hold. */
export const includes = (list: readonly unknown[], value: unknown): boolean =>
  isDefined(value) && list.includes(value);

/** Puts a separator between each two neighbours, made for the two. */
export const addSeparator = <Item, Separator>(
  makeSeparator: (left: Item, right: Item) => Separator,
  items: readonly Item[],
): (Item | Separator)[] =>
  items.flatMap((item, index) =>
    index === 0 ? [item] : [makeSeparator(items[index - 1] as Item, item), item],
  );

/** Makes and reads lists. */
export const array = {
  filled: <Value>(length: number, value: Value): Value[] => Array.from({ length }, () => value),

  /** Parts a list at each occurrence of the separator, as texts are split. */
  split: <Item>(list: readonly Item[], separator: Item): Item[][] => {
    const parts: Item[][] = [[]];

    for (const item of list) {
      if (item === separator) {
        parts.push([]);
      } else {
        parts.at(-1)?.push(item);
      }
    }

    return parts;
  },

  /** Gives the items from last to first, without copying the list. */
  *valuesReversed<Item>(list: readonly Item[]): Iterable<Item> {
    for (let index = list.length - 1; index >= 0; index -= 1) {
      yield list[index] as Item;
    }
  },
};
