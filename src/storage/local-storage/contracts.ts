import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";

// What the application window keeps for its features, each by itself. What other windows are to see, too,
// is persisted state.

/** Resolves once what was stored is there. */
export const initializationOfLocalStorageInjectionToken = getServiceInjectionToken<Promise<void>>(
  "initialization-of-local-storage",
);

type Test<Item> = (item: Item, index: number, array: StorageArray<Item>) => unknown;

/** A list that is read reactively, and stored within a second of each change. */
export type StorageArray<Item> = {
  /** Whether there is nothing in it. */
  readonly isInInitialState: boolean;
  readonly length: number;
  /** A negative index counts from the end. */
  readonly at: (index: number) => Item | undefined;
  readonly keys: () => IterableIterator<number>;
  readonly values: () => IterableIterator<Item>;
  readonly entries: () => IterableIterator<[number, Item]>;
  readonly every: (test: Test<Item>) => boolean;
  readonly some: (test: Test<Item>) => boolean;
  readonly find: (test: Test<Item>) => Item | undefined;
  /** -1 when there is none. */
  readonly findIndex: (test: Test<Item>) => number;

  readonly set: (index: number, item: Item) => void;
  readonly push: (...items: readonly Item[]) => void;
  readonly unshift: (...items: readonly Item[]) => void;
  readonly pop: () => Item | undefined;
  readonly shift: () => Item | undefined;
  /** Removes the items that pass. */
  readonly removeBy: (test: Test<Item>) => void;
  readonly clear: () => void;
};

export type StorageArrayOptions<Item> = {
  readonly storageKey: string;
  /** Says what may be in the list. It sees what is stored as well as what is added. */
  readonly validatingTransformer: (item: unknown) => Result<Item>;
};

/**
 * Gives the list that a feature has stored under a key, once local storage is initialised:
 *
 *     const createStorageArray = di.inject(createStorageArrayInjectionToken);
 *     const searches = createStorageArray(di, {
 *       storageKey: "recent-searches",
 *       validatingTransformer: toValidatingTransformer(z.string()),
 *     });
 *
 * There is only one application window: whatever uses it has the tag `applicationWindowOnly`.
 */
export const createStorageArrayInjectionToken =
  getServiceInjectionToken<
    <Item>(
      di: { readonly sourceNamespace: string | undefined },
      options: StorageArrayOptions<Item>,
    ) => StorageArray<Item>
  >("create-storage-array");
