import { computed } from "mobx";
import { useRef, useState } from "react";
import { byOrderNumber } from "#core/utilities/contributions/order.ts";
import type { ItemWithChildren } from "./items.tsx";

const never = computed(() => false);

/** Also of two that take turns, such as "Suspend" and "Resume". */
const sharesPlaceWith =
  ({ item }: ItemWithChildren) =>
  ({ item: other }: ItemWithChildren): boolean =>
    item.id === other.id || item.orderNumber === other.orderNumber;

/**
 * Leaves each item of a toolbar in its place, since the user may be about to click it. One that is gone can't be used
 * until it is back, such as the shell of a container that crashes again and again. New ones wait while the pointer is at
 * the others.
 */
export const useSteadyItems = (items: readonly ItemWithChildren[]) => {
  const [isPointedAt, setIsPointedAt] = useState(false);
  const shown = useRef<readonly ItemWithChildren[]>([]);
  const earlier = shown.current;

  shown.current = [
    ...items.filter((item) => !isPointedAt || earlier.some(sharesPlaceWith(item))),
    ...earlier
      .filter((item) => !items.some(sharesPlaceWith(item)))
      .map(({ item }) => ({ item: { ...item, isEnabled: never }, children: [] })),
  ].toSorted((one, other) => byOrderNumber(one.item, other.item));

  return {
    items: shown.current,
    handlers: {
      onPointerEnter: () => setIsPointedAt(true),
      onPointerLeave: () => setIsPointedAt(false),
    },
  };
};
