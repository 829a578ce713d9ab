import { runInAction } from "mobx";
import { isDefined, noop } from "#core/utilities/values/defined.ts";
import { toIdentifiable } from "./contributions.ts";
import { byOrderNumber, type Ordered, orderNumberOf } from "./order.ts";

/** The items whose order numbers come right before and right after that of the value. */
export const findNeighbours = <Item extends Ordered>(
  items: { readonly values: () => Iterable<Item> },
  value: Item | undefined,
): { value: Item | undefined; left: Item | undefined; right: Item | undefined } => {
  if (!value) {
    return { value, left: undefined, right: undefined };
  }

  const numbered = [...items.values()].filter((item) => isDefined(item.orderNumber));
  const byDescendingNumber = (left: Item, right: Item) => byOrderNumber(right, left);

  return {
    value,
    left: numbered.toSorted(byDescendingNumber).find((item) => byOrderNumber(item, value) < 0),
    right: numbered.toSorted(byOrderNumber).find((item) => byOrderNumber(item, value) > 0),
  };
};

type Reordering<Id, Item extends Ordered> = {
  readonly fromIndex: number;
  readonly toIndex: number;
  readonly items: Map<Id, Item>;
  /** Is told which item moves. */
  readonly onFrom?: (item: Item & { readonly id: Id }) => unknown;
};

/**
 * The item at one place of the order, with the order number that takes it to another. No other item
 * has to change, for order numbers may be fractions.
 */
export const getReorderedItem = <Id, Item extends Ordered>({
  fromIndex,
  toIndex,
  items,
  onFrom = noop,
}: Reordering<Id, Item>): { id: Id; item: Item } | undefined => {
  const sorted = [...items].sort(([, left], [, right]) => byOrderNumber(left, right));
  const from = sorted[fromIndex];
  const to = sorted[toIndex];

  if (!from || !to || from === to) {
    return undefined;
  }

  onFrom(toIdentifiable(from));

  const [id, item] = from;
  const [, target] = to;
  const { left, right } = findNeighbours(items, target);
  const targetNumber = orderNumberOf(target);
  const between = (neighbour: Item | undefined, end: number) =>
    neighbour ? (targetNumber + orderNumberOf(neighbour)) / 2 : end;

  return {
    id,
    item: {
      ...item,
      orderNumber:
        byOrderNumber(item, target) < 0
          ? between(right, targetNumber + 1)
          : between(left, targetNumber - 1),
    },
  };
};

/** Moves an item, as when the user drags it to another place. */
export const reorderByIndex = <Id, Item extends Ordered>(
  reordering: Reordering<Id, Item>,
): void => {
  const reordered = getReorderedItem(reordering);

  if (reordered) {
    runInAction(() => reordering.items.set(reordered.id, reordered.item));
  }
};
