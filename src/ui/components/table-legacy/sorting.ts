import { type IObservableValue, runInAction } from "mobx";
import { createContext } from "react";
import type { Direction } from "#core/utilities/collections/sorting.ts";

/** The values that items are sorted by, by the key that head cells name. */
export type SortKeys<Item = never> = {
  readonly [sortBy: string]: (item: Item) => unknown;
};

export type SortState = { readonly sortBy: string; readonly orderBy: Direction };

/** Empty while nothing is sorted. */
export type SortStateBox = IObservableValue<SortState | undefined>;

/** Sorts by a key, and by the same one the other way round. */
export const toggleSort = (state: SortStateBox, sortBy: string): void => {
  const { sortBy: current, orderBy } = state.get() ?? {};

  runInAction(() =>
    state.set({ sortBy, orderBy: current === sortBy && orderBy === "asc" ? "desc" : "asc" }),
  );
};

/** The order of a table, for the cells in its head. */
export const SortContext = createContext<
  { readonly state: SortStateBox; readonly nowrap: boolean } | undefined
>(undefined);
