import { kebabCase } from "es-toolkit";
import { quantityToNumber } from "#core/utilities/texts/quantities.ts";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import type { ListColumn } from "./list-columns.ts";

type Value = string | number | undefined;

/** A column that shows no more than values, as a row of a table of columns. */
export type ValueColumn<Item> = readonly [
  header: string,
  size: number,
  getValue: (item: Item) => Value | readonly Value[],
];

export const toListColumn = <Item,>([header, size, read]: ValueColumn<Item>): ListColumn<Item> => {
  const getValue = (item: Item) => {
    const value = read(item);

    return Array.isArray(value) ? value.filter(Boolean).join(", ") : (value as Value);
  };

  return {
    id: kebabCase(header),
    header,
    size,
    content: getValue,
    rawContent: getValue,
    sortingCallback: getValue,
  };
};

/** How lists of kinds are given their columns: most show no more than values. */
export type KindColumn<Item> = ValueColumn<Item> | ListColumn<Item>;

export const fromKindColumn = <Item,>(column: KindColumn<Item>): ListColumn<Item> =>
  "id" in column ? column : toListColumn(column);

/** An amount as Kubernetes writes it: "500Mi" stands before "1Gi". */
export const getQuantityColumn = <Item,>(
  header: string,
  size: number,
  getQuantity: (item: Item) => string | undefined,
): ListColumn<Item> => ({
  ...toListColumn<Item>([header, size, getQuantity]),
  sortingCallback: (item) => quantityToNumber(getQuantity(item) ?? ""),
});

/** How long ago something was. */
export const getTimeColumn = <Item,>(
  header: string,
  getTime: (item: Item) => string | undefined,
): ListColumn<Item> => ({
  id: kebabCase(header),
  header,
  size: 110,
  content: (item) => <ReactiveDuration timestamp={getTime(item)} />,
  rawContent: getTime,
  sortingCallback: (item) => {
    const time = getTime(item);

    return time ? Date.parse(time) : undefined;
  },
});
