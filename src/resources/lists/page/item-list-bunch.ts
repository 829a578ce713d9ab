/*
 * Turns the config of a list into injectables that are registered under the tokens of its table
 * kind. Items flow through the filters into `filteredItems`, and from there both to the sorted
 * rows and to the selected items. A stage awaits its source once, when it is created, and
 * afterwards follows changes through a MobX computed. Instances are kept by one of two lifecycles:
 * the data's, for loading and removing items, and the view's, for such things as filters,
 * selection and scroll offset.
 */
import { computed, observable } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { Token } from "#core/container/injection-token.ts";
import { computedInjectManySettledInjectionToken } from "#core/container/reactive/computed-inject-many-settled.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { isDefined, noop } from "#core/utilities/values/defined.ts";
import { tolerate } from "#core/utilities/values/tolerate.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import {
  getTableKind,
  getTableKindInjectableBunch,
  type TableScrollOffset,
  tableScrollOffsetInjectionToken,
} from "#ui/components/table/contracts.ts";
import { sortRows } from "#ui/components/table/sort-rows.ts";
import { getAggregatedColumns } from "./aggregated-columns.tsx";
import { getTokensOfList } from "./list-tokens.ts";

/** One instance for each of some parameters of a list. */
export type ListLifecycle<Param> = {
  readonly id: "keyed-singleton";
  readonly getInstanceKey: (di: Di, parameter: Param) => unknown;
};

export type ItemListConfig<Item, Param> = {
  /** Such as "config-maps". It is the kind of the list's table as well. */
  readonly id: string;
  /**
   * The promise only covers getting hold of the reactive value. Later changes to the items come
   * through that value, not through another call.
   */
  readonly items: (di: Di, param: Param) => MaybePromise<Reactive<readonly Item[]>>;
  readonly getRowId: (item: Item) => string;
  /** How many of them are meant for one view, which shows no others. All unless given. */
  readonly amountOfItems?: (di: Di, param: Param) => MaybePromise<Reactive<number>>;
  /**
   * This and the optional functions below have defaults in `getItemListBunch`: ready at once, 0
   * unlisted items, no failure, no errors, and a removal that does nothing.
   */
  readonly isReady?: (di: Di, param: Param) => MaybePromise<Reactive<boolean>>;
  readonly unlistedCount?: (di: Di, param: Param) => MaybePromise<Reactive<number>>;
  readonly failedLoading?: (di: Di, param: Param) => MaybePromise<Reactive<boolean>>;
  readonly loadErrors?: (di: Di, param: Param) => MaybePromise<Reactive<readonly string[]>>;
  readonly removeItems?: (
    di: Di,
    param: Param,
  ) => MaybePromise<(items: readonly Item[]) => unknown>;
  /** What shares the data: for the objects of a cluster, the cluster. */
  readonly lifecycle: ListLifecycle<Param>;
  /** What shares one view of it: for the objects of a cluster, the tab. */
  readonly viewLifecycle?: ListLifecycle<Param>;
  /** For lists that say themselves how their rows are ordered. */
  readonly ignoresSortValuesOfContributedColumns?: boolean;
};

const isItemListMark = "is-item-list-bunch";

/**
 * The check for null is needed because its type is "object" as well, and `in` throws on it. Only
 * the presence of the mark counts, not its value.
 */
export const isItemListBunch = (value: unknown): boolean =>
  typeof value === "object" && value !== null && isItemListMark in value;

/**
 * Has the shape of the config's optional functions, so a default can be called with `di` and
 * `param` just as they are.
 */
const always =
  <Value>(value: Value) =>
  () =>
    computed(() => value);

/**
 * Declares a list, for `ItemListLayoutV2` to draw. What reads it or adds to it finds the tokens for that on
 * the bunch:
 *
 *     export const certificates = getItemListBunch({
 *       id: "certificates",
 *       items: (di, { clusterId }) => di.inject(certificatesInjectionToken, clusterId),
 *       getRowId: ({ serialNumber }) => serialNumber,
 *       lifecycle: kubeListScopeLifecycle,
 *     });
 *
 *     injectionToken: certificates.contributables.columnInjectionToken,
 */
export const getItemListBunch = <Item, Param extends object>(
  config: ItemListConfig<Item, Param>,
) => {
  // Without a `viewLifecycle`, views that share the data also share their selection, filters and
  // scroll offset.
  const { id, lifecycle, viewLifecycle = lifecycle } = config;
  const kind = getTableKind<Item>()(id);

  const { consumables, contributables } = getTokensOfList<Item, Param>(kind);

  // The async wrapper lets a config function return a plain value where the token promises a
  // promise. It also turns an error thrown right away into a rejection.
  const ofData = <Instance>(
    name: string,
    injectionToken: Token<(param: Param) => Promise<Instance>>,
    instantiate: (di: Di, param: Param) => MaybePromise<Instance>,
  ) => ofScope(name, injectionToken, lifecycle, async (di, param) => instantiate(di, param));

  // Passes the result on as it is, because some tokens of a view, such as those of the filters and
  // the selected ids, give their value without a promise. Those that need one bring their own
  // async function.
  const ofView = <Instance>(
    name: string,
    injectionToken: Token<(param: Param) => Instance>,
    instantiate: (di: Di, param: Param) => Instance,
  ) => ofScope(name, injectionToken, viewLifecycle, instantiate);

  // The two helpers above refer to this constant before it is defined. That works because they are
  // first called further down, when the bunch is put together.
  const ofScope = <Instance>(
    name: string,
    injectionToken: Token<(param: Param) => Instance>,
    scope: ListLifecycle<Param>,
    instantiate: (di: Di, param: Param) => Instance,
  ) =>
    getInjectable({
      id: `${name}-for(${id})`,
      injectionToken,
      lifecycle: scope,
      instantiate,
    });

  return getInjectableBunch({
    [isItemListMark]: true,
    kind,
    consumables,
    contributables,
    _config: config,
    _private: getInjectableBunch({
      tableKind: getTableKindInjectableBunch({ id: `table-kind-for(${id})`, kind }),
      items: ofData("items", consumables.itemsInjectionToken, config.items),
      isReady: ofView("is-ready", consumables.isReadyInjectionToken, async (di, param) =>
        (config.isReady ?? always(true))(di, param),
      ),
      unlistedCount: ofView(
        "unlisted-count",
        consumables.unlistedCountInjectionToken,
        async (di, param) => (config.unlistedCount ?? always(0))(di, param),
      ),
      failedLoading: ofData(
        "failed-loading",
        consumables.failedLoadingInjectionToken,
        config.failedLoading ?? always(false),
      ),
      loadErrors: ofData<Reactive<readonly string[] | undefined>>(
        "load-errors",
        consumables.loadErrorsInjectionToken,
        config.loadErrors ?? always(undefined),
      ),
      removeItems: ofData(
        "remove-items",
        consumables.removeItemsInjectionToken,
        config.removeItems ?? (() => noop),
      ),
      getRowId: getInjectable({
        id: `get-row-id-for(${id})`,
        injectionToken: consumables.getRowIdInjectionToken as never,
        // The id of a row depends on the item alone, so the same function serves whatever the
        // parameter is.
        instantiate: () => config.getRowId,
      }),

      amountOfItems: ofView(
        "amount-of-items",
        consumables.amountOfItemsInjectionToken,
        async (di, param) => {
          const items = await di.inject(consumables.itemsInjectionToken, param);

          // The fallback counts the items before filtering: with 5 items of which a filter hides
          // 2, the amount is still 5.
          return config.amountOfItems?.(di, param) ?? computed(() => items.get().length);
        },
      ),
      filters: ofView("filters", consumables.filtersInjectionToken, (di, param) => {
        const contributions = di.inject(computedInjectManySettledInjectionToken)(
          contributables.filterInjectionToken,
          param,
        );
        const logError = di.inject(logErrorInjectionToken);
        const tellFailure = (error: unknown) =>
          logError(`A filter of "${id}" can't read an item, and leaves it out`, error);

        // A contribution whose current value is undefined filters nothing and is dropped here.
        // `filteredItems` relies on this when it takes an empty array to mean that no filter is
        // active.
        return computed(() =>
          contributions
            .get()
            .map((filter) => filter.get())
            .filter(isDefined)
            .map((keeps) => {
              const keepsIfReadable = tolerate(keeps, tellFailure);

              // A filter that fails on an item yields undefined, which becomes false. The item is
              // left out and the others are still filtered.
              return (item: Item) => keepsIfReadable(item) ?? false;
            }),
        );
      }),
      resetFilters: ofView(
        "reset-filters",
        consumables.resetFiltersInjectionToken,
        (di, param) => () => {
          // The contributions are looked up at each reset, not when the function is created.
          for (const reset of di.injectMany(contributables.onResetFiltersInjectionToken, param)) {
            reset();
          }
        },
      ),
      filteredItems: ofView(
        "filtered-items",
        consumables.filteredItemsInjectionToken,
        async (di, param) => {
          const filters = di.inject(consumables.filtersInjectionToken, param);
          const items = await di.inject(consumables.itemsInjectionToken, param);

          return computed(() => {
            const active = filters.get();

            // An item has to pass all active filters. With none active, the source array is handed
            // on without a copy.
            return active.length === 0
              ? items.get()
              : items.get().filter((item) => active.every((keeps) => keeps(item)));
          });
        },
      ),
      sortedFilteredItems: ofView(
        "sorted-filtered-items",
        consumables.sortedFilteredItemsInjectionToken,
        async (di, param) => {
          const items = await di.inject(consumables.filteredItemsInjectionToken, param);
          const columns = di.inject(consumables.aggregatedColumnsInjectionToken, param);
          const sortByStates = di.inject(computedInjectManySettledInjectionToken)(
            contributables.sortByStateInjectionToken,
            param,
          );

          return computed(() => {
            // Only the first contributed sort state counts. For a `sortBy` of "age" and an
            // `orderBy` of "desc", the column with the id "age" provides the values and the last
            // argument of `sortRows` is true. If there is no state, no such column or no callback
            // on it, the items keep the order they came in.
            const sort = sortByStates.get()[0]?.get();
            const getValue = columns.get().find((column) => column.id === sort?.sortBy);

            return getValue?.sortingCallback
              ? sortRows(items.get(), getValue.sortingCallback, sort?.orderBy === "desc")
              : items.get();
          });
        },
      ),
      selectedRowIds: ofView("selected-row-ids", consumables.selectedRowIdsInjectionToken, () =>
        observable.set<string>(),
      ),
      selectedItems: ofView(
        "selected-items",
        consumables.selectedItemsInjectionToken,
        async (di, param) => {
          const ids = di.inject(consumables.selectedRowIdsInjectionToken, param);
          const items = await di.inject(consumables.filteredItemsInjectionToken, param);

          // Ids of rows that a filter hides stay in the set, but their items don't count as
          // selected. With "a" and "b" selected and "b" filtered out, the result is the item of
          // "a" alone, and "b" is back once the filter is lifted.
          return computed(() =>
            ids.size === 0 ? [] : items.get().filter((item) => ids.has(config.getRowId(item))),
          );
        },
      ),
      aggregatedColumns: ofView(
        "aggregated-columns",
        consumables.aggregatedColumnsInjectionToken,
        (di, param) => getAggregatedColumns(di, kind, contributables, param, config),
      ),
      scrollOffset: ofView(
        "table-scroll-offset",
        tableScrollOffsetInjectionToken.for(kind) as unknown as Token<
          (param: Param) => TableScrollOffset
        >,
        () => {
          // A plain variable is enough, as nothing has to be redrawn when the offset changes. It
          // lives as long as this instance and so can outlast the table component that sets it.
          let current = 0;

          return {
            getCurrentOffset: () => current,
            setCurrentOffset: (offset: number) => {
              current = offset;
            },
          };
        },
      ),
    }),
  });
};
