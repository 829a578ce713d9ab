/*
 * Builds the injectables behind the value filter of one column. They share an observable box with
 * the applied values: the header icon writes it, the filter contributed to the list reads it, and
 * resetting the filters of the list sets it back to undefined, which means off. The options to
 * pick from take another path, counted from all possible items, so narrowing the list does not
 * shrink them.
 */
import { computed, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import type { Alias } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectAsReactive } from "#core/container/components/use-sync-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { tolerate } from "#core/utilities/values/tolerate.ts";
import type { MaybePromise, SingleOrMany } from "#core/utilities/values/types.ts";
import type { ListLifecycle } from "#resources/lists/page/item-list-bunch.ts";
import { getTokensOfList } from "#resources/lists/page/list-tokens.ts";
import { columnHeaderIconInjectionToken, type TableKind } from "#ui/components/table/contracts.ts";
import { ColumnFilterIcon } from "./column-filter-icon.tsx";
import { FilterByValue, type FilterOption } from "./filter-by-value.tsx";

/** The most frequent first. */
const getFilterOptions = (values: readonly unknown[]): readonly FilterOption[] =>
  [...Map.groupBy(values, (value) => value)]
    .map(([value, { length: count }]) => ({ value, label: String(value), count }))
    .toSorted((one, other) => other.count - one.count);

/**
 * Lets users narrow a list to some of the values of a column:
 *
 *     export const podListNodeNameFilterBunch = getValueFilteringColumnBunch({
 *       tableId: podTableId,
 *       columnId: "node",
 *       getRawValue: (pod) => pod.getNodeName(),
 *       allPossibleItemsInjectable: allPossiblePodsInjectable,
 *       lifecycle: kubeObjectStoreLifecycle,
 *     });
 */
export const getValueFilteringColumnBunch = <Item,>({
  columnId,
  getRawValue,
  lifecycle: givenLifecycle,
  tableId,
  allPossibleItemsInjectable,
}: {
  readonly columnId: string;
  /**
   * An array stands for several values: the item is counted under each of them, and passes the
   * filter if at least one is picked.
   */
  readonly getRawValue: (item: Item) => SingleOrMany<unknown>;
  /**
   * Shared by all the injectables below, so that the icon, the filter and the reset come to the
   * same box for the same param.
   */
  readonly lifecycle: ListLifecycle<never>;
  readonly tableId: TableKind<Item>;
  /** Gives those whose values can be picked, also while other filters hide them. */
  readonly allPossibleItemsInjectable: Alias<
    (param: never) => MaybePromise<Reactive<readonly Item[]>>
  >;
}) => {
  const id = `${tableId}-${columnId}-column`;
  // The param is only handed on in here, so its type can be widened to any object.
  const lifecycle = givenLifecycle as ListLifecycle<object>;
  const { contributables } = getTokensOfList<Item, object>(tableId);
  const getReadableValue = tolerate(getRawValue);
  // Wrapping and then flattening by one level treats single values and arrays alike: "a" becomes
  // ["a"], ["a", "b"] stays as it is, and [] yields no values. An undefined value becomes
  // [undefined], and so an option labelled "undefined".
  const getRawValues = (item: Item): readonly unknown[] => [getReadableValue(item)].flat();

  const columnFilterOptionsInjectable = getInjectable({
    id: `${id}-filter-options`,
    lifecycle,
    // Waits for the items, which may come as a promise, and so has to be injected asynchronously.
    instantiate: async (di, param: object) => {
      const items = await di.inject(allPossibleItemsInjectable, param as never);

      // Counts again whenever the items change. The values ["a", "b", "a"] give "a" with 2 and
      // then "b" with 1; values with equal counts keep the order in which they first occur.
      return computed(() => getFilterOptions(items.get().flatMap(getRawValues)));
    },
  });

  const selectedFilteringValuesStateInjectable = getInjectable({
    id: `${id}-filter-selected-values-state`,
    lifecycle,
    // With deep off, MobX tracks the box but not the contents of the Set. A change therefore needs
    // a new Set, as adding to the present one would notify nobody.
    instantiate: (_di, _param: object) =>
      observable.box<ReadonlySet<unknown> | undefined>(undefined, { deep: false }),
  });

  const ColumnFilterIconComponent = observer(({ param }: { readonly param: object }) => {
    // Has no value until the options are injected, and the header shows no icon for that long.
    const options = useInjectAsReactive(columnFilterOptionsInjectable, param).get();
    const selected = useInject(selectedFilteringValuesStateInjectable, param);
    const tellTelemetry = useInject(tellTelemetryInjectionToken);

    const tell = (action: string) =>
      tellTelemetry({
        name: "column-filter",
        action,
        userInteraction: true,
        params: { tableId, columnId },
      });

    // Apply and Reset both go through here, so the state changes before telemetry is told. Opening
    // and cancelling leave the state alone and only tell.
    const select = (action: string, values: ReadonlySet<unknown> | undefined) => {
      runInAction(() => selected.set(values));
      tell(action);
    };

    return (
      options && (
        <ColumnFilterIcon
          active={selected.get() !== undefined}
          $popover={() => (
            <FilterByValue
              values={options}
              selectedValues={selected.get()}
              onApply={(values) => select("apply", new Set(values))}
              onReset={() => select("reset", undefined)}
              onOpen={() => tell("open")}
              onCancel={() => tell("cancel")}
            />
          )}
        />
      )
    );
  });

  return getInjectableBunch({
    columnFilterOptionsInjectable,
    selectedFilteringValuesStateInjectable,
    columnFilterInjectable: getInjectable({
      id: `${id}-filter`,
      injectionToken: contributables.filterInjectionToken,
      lifecycle,
      instantiate: (di, param: object) => {
        const selected = di.inject(selectedFilteringValuesStateInjectable, param);

        // Yields undefined instead of a predicate while the filter is off.
        return computed(() => {
          const values = selected.get();

          // An empty Set is truthy, so it is a filter that no item passes, unlike undefined. With
          // "a" picked, an item with ["a", "b"] passes, and one with ["b"] or no values does not.
          return values && ((item: Item) => getRawValues(item).some((value) => values.has(value)));
        });
      },
    }),
    resetInjectable: getInjectable({
      id: `${id}-filter-reset`,
      injectionToken: contributables.onResetFiltersInjectionToken,
      lifecycle,
      // The outer function is the instantiation and the inner one the reset itself, which looks up
      // the box only when it is called.
      instantiate: (di, param: object) => () =>
        runInAction(() => di.inject(selectedFilteringValuesStateInjectable, param).set(undefined)),
    }),
    columnHeaderIconInjectable: getInjectable({
      id: `${id}-header-icon`,
      injectionToken: columnHeaderIconInjectionToken.for(tableId).for(columnId) as never,
      lifecycle,
      // The component is created once per instance with its param bound. A new function on each
      // render would be a new component type to React, which would remount the icon and lose its
      // state.
      instantiate: (_di, param: object) => ({
        Component: () => <ColumnFilterIconComponent param={param} />,
        position: "end",
      }),
    }),
  });
};
