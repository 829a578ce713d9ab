import { isEqual } from "es-toolkit";
import { isObservableArray } from "mobx";
import type { PersistableState } from "../contracts.ts";
import type { Change } from "../snapshots.ts";

/**
 * A change of a list says where its items were for whoever made it. Others may have changed the list since:
 * then the items are looked for, so that nobody else's get lost. Gives the change that is true now.
 */
export const fitChange = (state: PersistableState, change: Change): Change =>
  isObservableArray(state) ? fitListChange(state.slice(), change) : change;

const fitListChange = (items: readonly unknown[], change: Change): Change => {
  const isUpdate = change.type === "update";
  const { index = 0 } = change;
  const removed = isUpdate ? [change.oldValue] : (change.removed ?? []);
  const added = isUpdate ? [change.newValue] : (change.added ?? []);

  if (removed.length === 0) {
    return fitAddition(items, change);
  }

  if (isEqual(items.slice(index, index + removed.length), removed)) {
    return change;
  }

  const fitted = [...items];
  const places = removed.map((item) => {
    const place = fitted.findIndex((other) => isEqual(other, item));
    fitted.splice(place, place < 0 ? 0 : 1);

    return place;
  });

  // Whoever was first to take an item away may have put the same in its place.
  const isLate = places.includes(-1);
  const missing = added.filter((item) => !fitted.some((other) => isEqual(other, item)));
  const place = places.find((each) => each >= 0) ?? index;

  if (!(isLate && isUpdate)) {
    fitted.splice(place, 0, ...(isLate ? missing : added));
  }

  return { type: "splice", index: 0, removed: items, added: fitted };
};

/** What one process adds stays in its order, whatever others add at the same place. */
const fitAddition = (items: readonly unknown[], change: Change): Change => {
  const { index = 0, previous } = change;
  const isPrevious = (item: unknown) => isEqual(item, previous);
  const place = isPrevious(items[index - 1]) ? index - 1 : items.findLastIndex(isPrevious);

  return index > 0 && place >= 0 ? { ...change, index: place + 1 } : change;
};
