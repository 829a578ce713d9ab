// No view uses these lists: those of the views are in `resources/lists/page/`.

import {
  computed,
  type IComputedValue,
  type IObservableValue,
  observable,
  runInAction,
} from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import {
  getInjectable,
  getKeyedSingletonCompositeKey,
  lifecycleEnum,
} from "#core/container/injectable.ts";
import {
  getInjectionToken,
  getTypedSpecifier,
  type Token,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { getFrom, type PropertyPath } from "#core/utilities/collections/property-path.ts";
import { asReactive, type Reactive } from "#core/utilities/reactive/reactive.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

// Lists that are no more than items, which others filter, and which are sorted by a property.

/** The identity of a list, about its items. */
export type ItemListKind<Item = unknown> = TypedSpecifier<Item, string>;

/** `export const certificatesKind = getItemListKind<Certificate>()("certificates")` */
export const getItemListKind =
  <Item>() =>
  (id: string): ItemListKind<Item> =>
    getTypedSpecifier<Item>()(id);

/**
 * The collators are made once and used for every comparison. Their `compare` is bound, so it works
 * when taken off the collator, and `undefined` stands for the default locale of the runtime. In
 * `alphabetical`, "pod-10" stands before "pod-9".
 */
const compare = {
  /** "pod-9" stands before "pod-10". */
  natural: new Intl.Collator(undefined, { numeric: true }).compare,
  alphabetical: new Intl.Collator().compare,
};

/**
 * Derived from the comparers, so a new entry there is a new strategy here.
 */
export type SortingStrategy = keyof typeof compare;

type Sorting = {
  readonly direction: "asc" | "desc";
  readonly path: PropertyPath;
  readonly strategy: SortingStrategy;
};

/**
 * Takes a reactive list and gives a computed one, which lets filtering and sorting be chained
 * without changing the list of the provider.
 */
type Arrange<Item> = (items: Reactive<readonly Item[]>) => IComputedValue<readonly Item[]>;
/**
 * The answer is reactive for each item, so a filter can change its mind while the items stay the
 * same.
 */
type Filter<Item> = (item: Item) => Reactive<boolean>;
type ToggleSorting = (path: PropertyPath, strategy: SortingStrategy) => void;

/**
 * The parameter is a plain `object` so that one token serves lists with different parameters; the
 * bunch of a list narrows it again with casts.
 */
const getToken = <Instance>(id: string) => getInjectionToken<Instance, object>({ id });

export const itemListProviderInjectionToken =
  getToken<MaybePromise<Reactive<readonly never[]>>>("item-list-provider");
/** A filter that keeps some items of a list, for its kind. */
export const itemListFilterInjectionToken =
  getToken<MaybePromise<Filter<never>>>("item-list-filter");
const filteredItemListInjectionToken = getToken<Arrange<never>>("filtered-item-list");
const sortingInjectionToken = getToken<IObservableValue<Sorting>>(
  "state-of-sorter-for-property-path",
);
export const itemListSorterInjectionToken = getToken<Arrange<never>>("item-list-sorter");
/** The items to show, for the kind of a list. */
export const itemListSourceInjectionToken =
  getToken<Promise<IComputedValue<readonly never[]>>>("item-list-source");
export const toggleItemListSortingInjectionToken = getToken<ToggleSorting>(
  "toggle-item-list-sorting",
);

/** One instance for equal parameters, whatever the order of their fields. */
const lifecycle = lifecycleEnum.keyedSingleton({
  // Fields are sorted by name and then only their values are used: `{ b: 2, a: 1 }` and `{ a: 1,
  // b: 2 }` both give the key of 1, 2. As the names are dropped, all parameters of a list need the
  // same fields; `{ a: 1 }` and `{ b: 1 }` would share an instance.
  getInstanceKey: (_di, parameter: object) =>
    getKeyedSingletonCompositeKey(
      ...(Object.entries(parameter)
        .sort(([one], [other]) => (one < other ? -1 : 1))
        .map(([, value]) => value) as [unknown]),
    ),
});

/**
 * Declares a list:
 *
 *     export const certificates = getItemListDefaultBunch({
 *       kind: certificatesKind,
 *       getItems: (di, { clusterId }) => di.inject(certificatesInjectionToken, clusterId),
 *       directionForDefaultSorting: "asc",
 *       pathForDefaultSorting: "metadata.name",
 *       strategyForDefaultSorting: "natural",
 *     });
 */
export const getItemListDefaultBunch = <Item, Parameter extends object>({
  kind,
  getItems,
  directionForDefaultSorting: direction,
  pathForDefaultSorting: path,
  strategyForDefaultSorting: strategy,
}: {
  readonly kind: ItemListKind<Item>;
  /**
   * The result may be a promise, but what it holds has to be reactive, since later changes to the
   * items come through its `get`.
   */
  readonly getItems: (di: Di, parameter: Parameter) => MaybePromise<Reactive<readonly Item[]>>;
  readonly directionForDefaultSorting: Sorting["direction"];
  readonly pathForDefaultSorting: PropertyPath;
  readonly strategyForDefaultSorting: SortingStrategy;
}) => {
  // Gives each part the id, token and lifecycle that belong to the kind. The shared lifecycle
  // matters: parts injected with equal parameters are the same instances, which is how the sorter
  // and the toggle meet at one sorting state.
  const getPart = <Instance>(
    id: string,
    token: Token<(parameter: object) => unknown>,
    instantiate: (di: Di, parameter: object) => Instance,
  ) =>
    getInjectable({
      id: `${id}-for-${kind}`,
      injectionToken: token.for(kind) as Token<(parameter: object) => Instance>,
      lifecycle,
      instantiate,
    });

  // With `deep: false` the box tracks only its replacement and leaves the object in it plain, so a
  // change has to set a whole new `Sorting`.
  const stateOfSorterForPropertyPathInjectable = getPart(
    "state-of-sorter-for-property-path",
    sortingInjectionToken,
    () => observable.box<Sorting>({ direction, path, strategy }, { deep: false }),
  );

  const itemListSorterInjectable = getPart(
    "item-list-sorter",
    itemListSorterInjectionToken,
    (di, parameter): Arrange<Item> => {
      const sorting = di.inject(stateOfSorterForPropertyPathInjectable, parameter);

      return (items) =>
        computed(() => {
          // Read within the computed, so that a toggle sorts again without a new list being made.
          const { direction: order, path: sortedBy, strategy: name } = sorting.get();
          const sign = order === "asc" ? 1 : -1;
          // Values are compared as text. A null or missing property becomes an empty string and so
          // comes first when ascending, while 0 and false keep their text.
          const getText = (item: Item) => String(getFrom(item, sortedBy) ?? "");

          // `toSorted` leaves the array of the source as it is. It is also stable, so items with
          // equal text keep their order in both directions.
          return items
            .get()
            .toSorted((one, other) => sign * compare[name](getText(one), getText(other)));
        });
    },
  );

  const filteredItemListInjectable = getPart(
    "filtered-item-list",
    filteredItemListInjectionToken,
    (di, parameter): Arrange<Item> => {
      const filters = di.inject(computedInjectManyInjectionToken)(
        itemListFilterInjectionToken.for(kind),
        parameter,
      );

      return (items) =>
        computed(() => {
          // A filter may be a promise. One that has no value yet is left out, so items that it
          // would hide can be shown until it settles.
          const settled = filters
            .get()
            .map((filter) => (filter instanceof Promise ? asReactive(filter).get() : filter))
            .filter(isDefined) as readonly unknown[] as readonly Filter<Item>[];

          // An item stays only if all filters keep it; with no filters, `every` is true and all
          // items stay.
          return items.get().filter((item) => settled.every((keeps) => keeps(item).get()));
        });
    },
  );

  // The shared tokens know items as `never` and parameters as `object`. The casts give users of
  // this list its own types back.
  return getInjectableBunch({
    consumables: {
      itemListSourceInjectionToken: itemListSourceInjectionToken.for(kind) as Token<
        (parameter: Parameter) => Promise<IComputedValue<readonly Item[]>>
      >,
      toggleItemListSortingInjectionToken: toggleItemListSortingInjectionToken.for(kind),
    },
    contributables: {
      itemListFilterInjectionToken: itemListFilterInjectionToken.for(kind) as unknown as Token<
        (parameter: Parameter) => MaybePromise<Filter<Item>>
      >,
    },
    itemListProviderInjectable: getPart(
      "item-list-provider",
      itemListProviderInjectionToken,
      (di, parameter) => getItems(di, parameter as Parameter),
    ),
    filteredItemListInjectable,
    sortableItemListBunch: getInjectableBunch({
      stateOfSorterForPropertyPathInjectable,
      itemListSorterInjectable,
    }),
    itemListSourceInjectable: getPart(
      "item-list-source",
      itemListSourceInjectionToken,
      async (di, parameter): Promise<IComputedValue<readonly Item[]>> => {
        const filter = di.inject(filteredItemListInjectable, parameter);
        const sort = di.inject(itemListSorterInjectable, parameter);
        // Only the items have to be awaited; the two functions above are at hand at once. The
        // provider is injected through its token and not directly, so what is registered for that
        // token supplies the items.
        const items = await di.inject(itemListProviderInjectionToken.for(kind), parameter);

        // Filtering comes first, so only the kept items are sorted.
        return sort(filter(items));
      },
    ),
    toggleItemListSortingInjectable: getPart(
      "toggle-item-list-sorting",
      toggleItemListSortingInjectionToken,
      (di, parameter): ToggleSorting => {
        const sorting = di.inject(stateOfSorterForPropertyPathInjectable, parameter);

        return (nextPath, nextStrategy) =>
          runInAction(() => {
            // Ascending turns to descending only for the path already sorted by; in all other
            // cases the result is ascending. Choosing "name" three times gives asc, desc, asc. The
            // strategy plays no part in this, so the same path with another strategy turns the
            // direction as well.
            const current = sorting.get();
            const isReversed =
              String(current.path) === String(nextPath) && current.direction === "asc";

            sorting.set({
              direction: isReversed ? "desc" : "asc",
              path: nextPath,
              strategy: nextStrategy,
            });
          });
      },
    ),
  });
};
