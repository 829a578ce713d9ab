/*
 * Builds an observable list over stored items of unknown shape. Items pass the validation both
 * when they are loaded and when they are added. Every change goes through one function, which
 * applies it and then hands the whole content to `store`, along with the items that were refused
 * on loading.
 */
import { observable, runInAction } from "mobx";
import type { Result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import type { StorageArray } from "../contracts.ts";

/** Makes a list of what is stored, and has it stored anew with every change. */
export const createStorageArray = <Item>(options: {
  readonly storedItems: readonly unknown[];
  readonly validatingTransformer: (item: unknown) => Result<Item>;
  readonly store: (items: readonly unknown[]) => void;
}): StorageArray<Item> => {
  const { storedItems, validatingTransformer, store } = options;
  const items = observable.array<Item>([], { deep: false });
  const refusedItems: unknown[] = [];

  for (const storedItem of storedItems) {
    const item = validatingTransformer(storedItem);

    if (item.isOk) {
      items.push(item.value);
    } else {
      // Loading alone stores nothing, so the file stays as it is until the first change.
      refusedItems.push(storedItem);
    }
  }

  // If `apply` throws, `store` is not reached. Refused items move to the end: `[1, "two", 3]` with
  // a validation for numbers reads as 1, 3, and is stored after `pop` as `[1, "two"]`.
  const change = <Outcome>(apply: () => Outcome): Outcome => {
    const outcome = runInAction(apply);
    // Another version of the application may know what to do with those that this one refuses.
    store([...items, ...refusedItems]);

    return outcome;
  };

  const transform = (item: Item) => unwrapResult(validatingTransformer(item));

  const array: StorageArray<Item> = {
    get isInInitialState() {
      return items.length === 0;
    },
    get length() {
      return items.length;
    },
    at: (index) => items.at(index),
    keys: () => items.keys(),
    values: () => items.values(),
    entries: () => items.entries(),
    every: (test) => items.every((item, index) => test(item, index, array)),
    some: (test) => items.some((item, index) => test(item, index, array)),
    find: (test) => items.find((item, index) => test(item, index, array)),
    findIndex: (test) => items.findIndex((item, index) => test(item, index, array)),

    set: (index, item) =>
      change(() => {
        items[index] = transform(item);
      }),
    push: (...added) => {
      if (added.length > 0) {
        // All items are validated before the first is added, so one refused item leaves the list
        // as it was.
        change(() => items.push(...added.map(transform)));
      }
    },
    unshift: (...added) => {
      if (added.length > 0) {
        change(() => items.unshift(...added.map(transform)));
      }
    },
    pop: () => change(() => items.pop()),
    shift: () => change(() => items.shift()),
    removeBy: (test) => {
      // The tests run before anything is removed, so they see the indexes of the full list. When
      // no item passes, nothing is stored.
      const kept = items.filter((item, index) => !test(item, index, array));

      if (kept.length < items.length) {
        change(() => items.replace(kept));
      }
    },
    // Refused items survive this, and are stored again as the only content.
    clear: () => change(() => items.clear()),
  };

  return array;
};
