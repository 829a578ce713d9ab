import { getListChange } from "./changes.ts";

/**
 * Computes a value for each item of a long list that grows, and keeps those that it has:
 *
 *     const getLengths = createItemValues((text: string) => text.length);
 *     getLengths(texts);
 */
export const createItemValues = <Item, Value>(getValue: (item: Item) => Value) => {
  let previous: readonly Item[] = [];
  let values: readonly Value[] = [];

  return (items: readonly Item[]): readonly Value[] => {
    if (items !== previous) {
      const { dropped, unchanged } = getListChange(previous, items);
      values = values
        .slice(dropped, dropped + unchanged)
        .concat(items.slice(unchanged).map(getValue));
      previous = items;
    }

    return values;
  };
};
