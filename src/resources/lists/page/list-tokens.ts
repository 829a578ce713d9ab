import { mapValues } from "es-toolkit";
import type { IComputedValue, IObservableValue, ObservableSet } from "mobx";
import type { ComponentType } from "react";
import { getInjectionToken, type Token } from "#core/container/injection-token.ts";
import type { MaybeReactive, Reactive } from "#core/utilities/reactive/reactive.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { AnyTableKind } from "#ui/components/table/contracts.ts";
import type { TableState } from "#ui/components/table/table-state.ts";
import type { AggregatedColumn, ListColumn } from "./list-columns.ts";

// A list is known by the kind of its table, for which each of these tokens is specialised: read what it
// shows by the first ones, add to it by the others. Its parameter says which one of the kind, such as the
// cluster and the tab. `getItemListBunch` gives the tokens of a list with the types of its items.

export type Predicate<Item> = (item: Item) => boolean;

/** The order that the items have before the user sorts the table by a column. */
export type SortByState = { readonly sortBy: string; readonly orderBy: "asc" | "desc" };

/** The props of what stands above a list. */
export type ListPartProps = { readonly tableId: AnyTableKind; readonly param: never };
export type ListPart = {
  readonly orderNumber: number;
  readonly Component: ComponentType<ListPartProps>;
};

/** The parts of a list for its readers. */
export type ListReadings<Item> = {
  readonly items: Promise<Reactive<readonly Item[]>>;
  /** Those that all active filters keep. */
  readonly filteredItems: Promise<Reactive<readonly Item[]>>;
  readonly sortedFilteredItems: Promise<Reactive<readonly Item[]>>;
  /** Of the filtered ones: nobody acts on what he does not see. */
  readonly selectedItems: Promise<Reactive<readonly Item[]>>;
  readonly selectedRowIds: ObservableSet<string>;
  readonly aggregatedColumns: IComputedValue<readonly AggregatedColumn<Item>[]>;
  readonly filters: IComputedValue<readonly Predicate<Item>[]>;
  readonly resetFilters: () => void;
  readonly amountOfItems: Promise<Reactive<number>>;
  readonly isReady: Promise<Reactive<boolean>>;
  /** How many items there are besides: they are on their way, or there are too many of them. */
  readonly unlistedCount: Promise<Reactive<number>>;
  readonly failedLoading: Promise<Reactive<boolean>>;
  /** What has gone wrong with the list lately. Nothing where only that of its whole cluster is known. */
  readonly loadErrors: Promise<Reactive<readonly string[] | undefined>>;
  readonly removeItems: Promise<(items: readonly Item[]) => unknown>;
  readonly getRowId: (item: Item) => string;
};

/** The parts that a list can be given. */
export type ListAdditions<Item> = {
  readonly filter: MaybePromise<Reactive<Predicate<Item> | undefined>>;
  readonly column: ListColumn<Item>;
  /** For columns that are known only while the application runs. */
  readonly columns: MaybePromise<MaybeReactive<readonly ListColumn<Item>[]>>;
  /** Stands above the table. */
  readonly headerComponent: ListPart;
  readonly tableState: MaybePromise<IObservableValue<TableState>>;
  readonly sortByState: MaybePromise<Reactive<SortByState | undefined>>;
  readonly onResetFilters: () => void;
  readonly hiddenTableColumnsState: MaybePromise<ObservableSet<string>>;
};

type TokensFor<Instances, Param> = {
  readonly [Name in keyof Instances as `${string & Name}InjectionToken`]: Token<
    (param: Param) => Instances[Name]
  >;
};

export type ListConsumables<Item, Param> = TokensFor<ListReadings<Item>, Param>;
export type ListContributables<Item, Param> = TokensFor<ListAdditions<Item>, Param>;

const getListToken = <Instance>(id: string): Token<(param: never) => Instance> =>
  getInjectionToken<Instance, never>({ id }) as never;

export const listConsumables: ListConsumables<never, never> = {
  itemsInjectionToken: getListToken("list-items"),
  filteredItemsInjectionToken: getListToken("list-filtered-items"),
  sortedFilteredItemsInjectionToken: getListToken("list-sorted-filtered-items"),
  selectedItemsInjectionToken: getListToken("list-selected-items"),
  selectedRowIdsInjectionToken: getListToken("list-selected-row-ids"),
  aggregatedColumnsInjectionToken: getListToken("list-aggregated-columns"),
  filtersInjectionToken: getListToken("list-filters"),
  resetFiltersInjectionToken: getListToken("list-reset-filters"),
  amountOfItemsInjectionToken: getListToken("list-amount-of-items"),
  isReadyInjectionToken: getListToken("list-is-ready"),
  unlistedCountInjectionToken: getListToken("list-unlisted-count"),
  failedLoadingInjectionToken: getListToken("list-failed-loading"),
  loadErrorsInjectionToken: getListToken("list-load-errors"),
  removeItemsInjectionToken: getListToken("list-remove-items"),
  getRowIdInjectionToken: getListToken("list-get-row-id"),
};

export const listContributables: ListContributables<never, never> = {
  filterInjectionToken: getListToken("item-list-filter"),
  columnInjectionToken: getListToken("item-list-column"),
  columnsInjectionToken: getListToken("item-list-columns"),
  headerComponentInjectionToken: getListToken("item-list-header-component"),
  tableStateInjectionToken: getListToken("item-list-table-state"),
  sortByStateInjectionToken: getListToken("item-list-sort-by-state"),
  onResetFiltersInjectionToken: getListToken("item-list-on-reset-filters"),
  hiddenTableColumnsStateInjectionToken: getListToken("item-list-hidden-table-columns-state"),
};

export const { itemsInjectionToken, filteredItemsInjectionToken, aggregatedColumnsInjectionToken } =
  listConsumables;
export const {
  filterInjectionToken: itemListFilterInjectionToken,
  columnInjectionToken: itemListColumnInjectionToken,
} = listContributables;

/** Stands in the toolbar above the list. */
export const itemListHeaderToolbarItemInjectionToken = getListToken<ListPart>(
  "item-list-header-toolbar-item",
);

/** Stands between the toolbar and the table. */
export const defaultItemListHeaderItemInjectionToken = getListToken<ListPart>(
  "default-item-list-header-item",
);

const specialise = (tokens: object, kind: AnyTableKind) =>
  mapValues(tokens as Record<string, Token>, (token) => token.for(kind)) as never;

/** The tokens of one list, with the types of its items and its parameter. */
export const getTokensOfList = <Item, Param>(
  kind: AnyTableKind,
): {
  readonly consumables: ListConsumables<Item, Param>;
  readonly contributables: ListContributables<Item, Param>;
} => ({
  consumables: specialise(listConsumables, kind),
  contributables: specialise(listContributables, kind),
});
