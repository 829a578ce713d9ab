/** A thing with a place among others. Without an order number it comes last. */
export type Ordered = object & { readonly orderNumber?: number | null | undefined };

export const orderNumberOf = ({ orderNumber }: Ordered): number =>
  orderNumber ?? Number.MAX_SAFE_INTEGER;

/** `menuItems.toSorted(byOrderNumber)` */
export const byOrderNumber = (left: Ordered, right: Ordered): number =>
  orderNumberOf(left) - orderNumberOf(right);

export const orderByOrderNumber = <Item extends Ordered>(items: readonly Item[]): Item[] =>
  items.toSorted(byOrderNumber);

/**
 * The first of two by their order numbers, for `reduce`. The later of equals wins, as it does with
 * `lastByOrderNumber`.
 */
export const firstByOrderNumber = <Item extends Ordered>(kept: Item, next: Item): Item =>
  byOrderNumber(next, kept) > 0 ? kept : next;

export const lastByOrderNumber = <Item extends Ordered>(kept: Item, next: Item): Item =>
  byOrderNumber(next, kept) < 0 ? kept : next;
