/*
 * Keeps the favorites and the history of search bars in persisted state, one pair of lists for
 * each library id. The factory ties such a pair to the observables of one bar: `current` is read
 * from them, and `apply` writes a stored search back into them. Each change of a list goes through
 * `put`, which waits for the stored list, rewrites it and cuts it to its limit. Callers don't wait
 * for that, so a list may change only after the method has returned.
 */
import { isEqual } from "es-toolkit";
import { computed, type IObservableValue, observable, runInAction } from "mobx";
import { getInjectable2, make } from "#core/container/injectable.ts";
import { asNonReactive, type Reactive } from "#core/utilities/reactive/reactive.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import {
  tablesSearchFavoritesLimitInjectable,
  tablesSearchHistoryLimitInjectable,
} from "#settings/user-preferences/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";

/** A search with its settings, as the user can repeat it. */
export type SearchEntry = {
  readonly text: string;
  readonly strictCase: boolean;
  readonly regExp: boolean;
};

/** The searches of one search bar that the user has made, and those to be kept at hand. */
export type SearchLibrary = {
  /** Nothing while the bar is empty. */
  readonly current: Reactive<SearchEntry | undefined>;
  readonly favorites: Reactive<readonly SearchEntry[]>;
  readonly history: Reactive<readonly SearchEntry[]>;
  readonly canAddFavorite: Reactive<boolean>;
  readonly isFavorite: (entry: SearchEntry) => boolean;
  readonly record: (entry: SearchEntry) => void;
  readonly apply: (entry: SearchEntry) => void;
  readonly remove: (entry: SearchEntry) => void;
  readonly toggleFavorite: (entry: SearchEntry) => void;
};

/** A search: the text and the ways that a search bar searches by. */
export type Search = {
  /**
   * Shared with the bar itself: applying a stored search writes into it.
   */
  readonly text: IObservableValue<string>;
  readonly strictCase?: IObservableValue<boolean> | undefined;
  readonly regExp?: IObservableValue<boolean> | undefined;
};

export const storedSearchesInjectable = getInjectable2({
  id: "stored-searches",
  consumptions: [getPersistedInjectionToken],
  instantiate: (di) => {
    const getPersisted = di.inject(getPersistedInjectionToken)();

    // The id and the list name form the storage key, as in "searches", "pod-logs", "history". The
    // entries stay plain objects, as the array is observed only by reference, and are replaced
    // whole.
    return (libraryId: string, list: "favorites" | "history") =>
      getPersisted(
        ["searches", libraryId, list],
        observable.array<SearchEntry>([], { deep: false }),
        isObject,
      );
  },
});

/**
 * Makes the library of a search bar. Bars with the same id share their searches, which are kept:
 *
 *     const getSearchLibrary = useInject(getSearchLibraryInjectable);
 *     const [library] = useState(() => getSearchLibrary("pod-logs", { text: searchText }));
 */
export const getSearchLibraryInjectable = make("get-search-library", (di) => {
  const getStoredSearches = di.injectFactory(storedSearchesInjectable);
  const favoritesLimit = di.inject(tablesSearchFavoritesLimitInjectable);
  const historyLimit = di.inject(tablesSearchHistoryLimitInjectable);

  return (id: string, search: Search): SearchLibrary => {
    const getList = (name: "favorites" | "history", limit: Reactive<number>) => {
      const stored = getStoredSearches(id, name);
      // Reads as empty as long as the stored list has no current value.
      const entries = computed((): readonly SearchEntry[] => stored.reactive.current() ?? []);

      return {
        entries,
        has: (entry: SearchEntry) => entries.get().some((other) => isEqual(other, entry)),
        /** The latest comes first. */
        put: async (entry: SearchEntry | undefined, removed: SearchEntry | undefined = entry) => {
          // Nothing is awaited between here and the replacement, so puts that overlap each work on
          // the result of the one before.
          const list = await stored.promise();
          // Dropping the equal entry first moves a repeated search to the front instead of
          // doubling it: putting A into [B, A] gives [A, B]. Without an entry to put, only the
          // removal is left.
          const others = list.filter((other) => !isEqual(other, removed));
          const next = [...(entry ? [entry] : []), ...others];
          // After the `await` the code is outside any action of the caller, so it needs its own.
          // The limit is read now, so a lowered one shortens the list at the next put.
          runInAction(() => list.replace(next.slice(0, asNonReactive(limit))));
        },
      };
    };

    const favorites = getList("favorites", favoritesLimit);
    const history = getList("history", historyLimit);

    return {
      current: computed(
        () => {
          const text = search.text.get();
          const strictCase = search.strictCase?.get() ?? false;
          const regExp = search.regExp?.get() ?? false;

          // This is a new object on each run, so `equals` compares by content and observers hear
          // only of real changes.
          return text ? { text, strictCase, regExp } : undefined;
        },
        { equals: isEqual },
      ),
      favorites: favorites.entries,
      history: history.entries,
      canAddFavorite: computed(() => favorites.entries.get().length < favoritesLimit.get()),
      isFavorite: favorites.has,
      record: (entry) => void history.put(entry),
      // One action changes the text and settings together, so no observer sees the new text with
      // the old settings. A bar without a setting skips it.
      apply: ({ text, strictCase, regExp }) =>
        runInAction(() => {
          search.text.set(text);
          search.strictCase?.set(strictCase);
          search.regExp?.set(regExp);
        }),
      // Taken out of both lists, since an entry dropped only from the favorites could show up
      // again as history.
      remove: (entry) => {
        void history.put(undefined, entry);
        void favorites.put(undefined, entry);
      },
      // Dropping a favorite leaves the history alone, so the search can still be listed there.
      toggleFavorite: (entry) =>
        void favorites.put(favorites.has(entry) ? undefined : entry, entry),
    };
  };
});
