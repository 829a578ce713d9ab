import type { IComputedValue, IObservableArray, IObservableValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { hashText } from "#core/utilities/texts/hash.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

// Small named values that survive a restart and read the same in every process. Main holds them.

/**
 * Names a value. A part has lower-case letters, digits, "-", "_" and ".", and begins and ends with a letter
 * or digit. One text stands for the key with that one part.
 */
export type StorageKey = string | readonly string[];

/**
 * A box, list, map or set made with `{ deep: false }`. What it holds is written as JSON, so it is plain
 * data, and the names of a map and the items of a set are texts or numbers.
 */
export type PersistableState =
  IObservableValue<unknown> | IObservableArray<unknown> | Map<unknown, unknown> | Set<unknown>;

/** A local state that follows the persisted value of a key, and changes it. */
export type Persisted<State> = {
  /** Gives nothing until the local state holds the persisted value, which the first read asks for. */
  readonly reactive: { readonly current: () => State | undefined };
  readonly promise: () => Promise<State>;
  readonly isInitialized: IComputedValue<boolean>;
  /** Forgets the value. Whatever follows it, in every process, returns to its default. */
  readonly remove: () => void;
  /** Ends the following, and leaves the value as it is. */
  readonly letGo: () => void;
  readonly __persisted: true;
};

export const isPersisted = (value: unknown): value is Persisted<unknown> =>
  (value as Persisted<unknown> | null | undefined)?.__persisted === true;

export type Predicate = (value: unknown) => boolean;

/** Puts what is safe into a state whose value was stored and can't be read any more. */
export type RestoreState<State> = (state: State) => MaybePromise<void>;

/**
 * Lets a local state follow a persisted value. What it holds now is the default, which is not stored:
 *
 *     const getPersisted = di.inject(getPersistedInjectionToken);
 *     const recent = getPersisted(["catalog", "recent"], observable.set([], { deep: false }));
 *     const state = await recent.promise();
 *     runInAction(() => state.add(cluster.id));
 *
 * Change it in actions only, so that main hears of the changes in their order. Replace what has changed as
 * a whole: a change inside of an item is not seen. Another version, or somebody with an editor, may have kept
 * something else: items that are not as expected are left out, and for such a box the default holds. Lists and maps of
 * records take `isObject`.
 *
 * `restore` is for what may be lost with a damaged file and whose default would do harm: what the user has
 * forbidden stays forbidden. The promise waits for it.
 */
export const getPersistedInjectionToken =
  getServiceInjectionToken<
    <State extends PersistableState>(
      storageKey: StorageKey,
      localState: State,
      isExpected?: Predicate,
      restore?: RestoreState<State>,
    ) => Persisted<State>
  >("get-persisted");

/** The function that persistables are made with. It gives the function that ends the following. */
export const persistInjectionToken =
  getServiceInjectionToken<
    (storageKey: StorageKey, localState: PersistableState) => Promise<(() => void) | undefined>
  >("persist");

/** Forgets the values of all keys that begin with these parts: `di.inject(token, ["cluster", id])()` */
export const removeManyPersistedStatesInjectionToken = getInjectionToken2<
  (storageKeyPrefix: StorageKey) => () => void
>({ id: "remove-many-persisted-states", cardinality: "one" })();

/** Resolves once all that this process has persisted so far is in main's files, or could not be written. */
export const untilPersistedInjectionToken =
  getServiceInjectionToken<() => Promise<void>>("until-persisted");

/**
 * Does work that only one process may do at a time. When it begins, this process has all that the one
 * before has persisted:
 *
 *     await runExclusively("some-migrations", async () => { … });
 */
export const runExclusivelyInjectionToken =
  getServiceInjectionToken<(workId: string, work: () => Promise<void>) => Promise<void>>(
    "run-exclusively",
  );

/** Makes a key part of any text: "My Feature" becomes "my-feature-3c52eb31". */
export const toStorageKeySegment = (text: string): string => {
  const slug = text
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, "-")
    .replace(/^-|-$/g, "");

  return slug ? `${slug}-${hashOf(text)}` : hashOf(text);
};

const hashOf = (text: string) => hashText(text).toString(16).padStart(8, "0");
