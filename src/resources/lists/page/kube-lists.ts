/*
 * Declares lists whose items come from a cluster's object store, and persists how users arrange
 * them. One injected store serves items, counts, readiness, errors and removal, so these agree
 * with each other. The store and the arrangement follow the scope's `lifecycle`, while the
 * namespace filter follows its `viewLifecycle`, which lets two tabs share data and still look at
 * different namespaces. Items are subscribed to the store only from the moment something observes
 * them until nothing does.
 */
import { computed, observable, onBecomeObserved, onBecomeUnobserved } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { isDefined, noop } from "#core/utilities/values/defined.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import {
  type ClusterTab,
  clusterTabLifecycle,
  selectedNamespacesForFilteringInjectionToken,
} from "#kube/namespaces/contracts.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import {
  errorsOfStoreInjectionToken,
  subscribeStoresInjectionToken,
} from "#kube/stores/contracts.ts";
import type { PersistableState } from "#storage/persisted-state/contracts.ts";
import {
  getPersistedTableStateInjectionToken,
  getTableKind,
} from "#ui/components/table/contracts.ts";
import { getInitialTableState } from "#ui/components/table/table-state.ts";
import { getItemListBunch, type ListLifecycle } from "./item-list-bunch.ts";
import type { ListContributables, SortByState } from "./list-tokens.ts";
import { getNamespaceFilterBunch } from "./namespace-filter.ts";

/** The lifecycle of what a list of a cluster's objects shares among all tabs. */
export const kubeListScopeLifecycle =
  getKeyedSingletonLifecycleForObject<ClusterTab>()("clusterId")();

/** The lifecycle of what belongs to the list of one tab. */
export const kubeListViewScopeLifecycle = clusterTabLifecycle;

/**
 * The first element picks the cluster whose persisted state is used, and the rest becomes part of
 * the key within it. For `["c1", "x"]` the table state is kept in cluster `c1` under `[kind, "x",
 * "table-state"]`.
 */
export type ListStorageKey = readonly [clusterId: string, ...list: readonly string[]];

/**
 * With no parts after the cluster, all tabs of a cluster read and write the same arrangement.
 */
export const kubeListScopeStorageKey = ({
  clusterId,
}: Pick<ClusterTab, "clusterId">): ListStorageKey => [clusterId];

/** Which lists of a kind share their data, and which of them one view. */
export type KubeListScope<Param extends ClusterTab> = {
  /**
   * Decides who shares the store and the arrangement of columns and sorting.
   */
  readonly lifecycle: ListLifecycle<Param>;
  /**
   * Decides who shares the namespace filter. It has to tell apart views that may select different
   * namespaces.
   */
  readonly viewLifecycle: ListLifecycle<Param>;
  /**
   * Has to be as fine as `lifecycle`: two parameters with separate state but equal keys would
   * persist to the same place.
   */
  readonly storageKey: (param: Param) => ListStorageKey;
};

/**
 * Two tabs of one cluster get the same store, sorting and hidden columns here, but each has its
 * own namespace filter.
 */
const clusterScope: KubeListScope<ClusterTab> = {
  lifecycle: kubeListScopeLifecycle,
  viewLifecycle: kubeListViewScopeLifecycle,
  storageKey: kubeListScopeStorageKey,
};

/** Finds the table of a kind by the plural name of its resource: "configmaps" */
export const kubeResourceTableIdByPluralNameInjectionToken = getInjectionToken<string>({
  id: "kube-resource-table-id-by-plural-name",
});

/**
 * Shared by the list declaration and the persisted state, so the options given to the one can be
 * handed to the other as they are.
 */
type Arrangement = {
  /**
   * Only the value that the sorting starts from. It is left undefined where a list has no
   * preference.
   */
  readonly defaultSorting?: SortByState;
  /** The user can hide columns, unless it is false. */
  readonly isConfigurable?: boolean;
};

/** Keeps for each cluster how the user has arranged a list. */
export const getClusterScopedItemListBunchFor = (
  {
    kind,
    contributables,
  }: { readonly kind: string; readonly contributables: ListContributables<never, ClusterTab> },
  {
    defaultSorting,
    isConfigurable = true,
    scope: { lifecycle, storageKey } = clusterScope,
  }: Arrangement & { readonly scope?: KubeListScope<ClusterTab> } = {},
) => {
  // Persists one piece of state under the list's key and a name. The names keep the states of one
  // list apart, and changing a name or the order of the key leaves what was stored under the old
  // one unread.
  const keep = <State extends PersistableState>(
    di: Di,
    param: ClusterTab,
    name: string,
    state: State,
  ) => {
    // The cluster is taken off the front because it selects the storage, so it isn't repeated in
    // the key.
    const [clusterId, ...list] = storageKey(param);

    return di.inject(getPersistedTableStateInjectionToken, clusterId)([kind, ...list, name], state);
  };

  // With `isConfigurable` false, no state for hidden columns is contributed. The table takes that
  // absence as the sign that users can't choose columns.
  return getInjectableBunch({
    tableState: getInjectable({
      id: `item-list-layout-table-state-for(${kind})`,
      injectionToken: contributables.tableStateInjectionToken,
      lifecycle,
      // The box is shallow, so a change made inside its value notifies nobody. A new state has to
      // be set as a whole.
      instantiate: (di, param: ClusterTab) =>
        keep(
          di,
          param,
          "table-state",
          observable.box(getInitialTableState(), { deep: false }),
        ).promise(),
    }),
    sortByState: getInjectable({
      id: `item-list-layout-sort-by-state-for(${kind})`,
      injectionToken: contributables.sortByStateInjectionToken,
      lifecycle,
      instantiate: (di, param: ClusterTab) =>
        keep(di, param, "sort-by-state", observable.box(defaultSorting, { deep: false })).promise(),
    }),
    ...(isConfigurable && {
      hiddenColumnsState: getInjectable({
        id: `item-list-layout-hidden-columns-state-for(${kind})`,
        injectionToken: contributables.hiddenTableColumnsStateInjectionToken,
        lifecycle,
        // Moves hidden columns from a map, which held the ids under the kind of the table, to a
        // set that belongs to this list alone. The order matters: the old value is read first and
        // removed last.
        instantiate: async (di, param: ClusterTab) => {
          // Where earlier versions kept them.
          const legacy = keep(
            di,
            param,
            "hidden-columns",
            observable.map<string, readonly string[]>([], { deep: false }),
          );
          // Undefined if the map has no entry for this table. The set below then starts out empty.
          const hidden = (await legacy.promise()).get(kind);
          const state = await keep(
            di,
            param,
            "hidden-column-ids",
            observable.set(hidden, { deep: false }),
          ).promise();
          // Runs only after the new state has resolved. If that is rejected, the old ids are still
          // there for another attempt.
          legacy.remove();

          return state;
        },
      }),
    }),
  });
};

/** By namespace and name, as `kubectl get --all-namespaces` has them. */
const byPath = (one: KubeObject, other: KubeObject) => (one.selfLink < other.selfLink ? -1 : 1);

/**
 * A plain string key, so it is copied along when a bunch is spread into another one.
 */
const isKubeStoreItemListMark = "is-kube-store-item-list-bunch";

/**
 * Checks only that the mark is present, not its value, and accepts `unknown`, so it can be asked
 * about any export.
 */
export const isKubeStoreItemListBunch = (value: unknown): boolean =>
  typeof value === "object" && value !== null && isKubeStoreItemListMark in value;

/**
 * Declares the list of the objects that a store of each cluster holds:
 *
 *     export const configMapBunch = getKubeStoreItemListBunch({
 *       id: "config-maps",
 *       storeFor: (di, param) => di.inject(configMapStoreInjectionToken, param),
 *     });
 */
export const getKubeStoreItemListBunch = <
  Item extends KubeObject,
  Param extends ClusterTab = ClusterTab,
>({
  id,
  storeFor,
  scope: givenScope,
  ...arrangement
}: Arrangement & {
  /**
   * Without its dashes this must equal the plural resource name, since the table is registered
   * under that: "config-maps" is found as "configmaps".
   */
  readonly id: string;
  /**
   * May return the store or a promise of it. The callbacks below await it in either case.
   */
  readonly storeFor: (di: Di, param: Param) => MaybePromise<BaseKubeObjectStore<Item>>;
  /** Unless given, the tabs of a cluster share all but their namespaces. */
  readonly scope?: KubeListScope<Param>;
}) => {
  // All lists of a cluster's objects are read by a tab. Some need to be told more.
  const scope = (givenScope ?? clusterScope) as KubeListScope<ClusterTab>;
  // The list's shared parts and its views are given separate lifecycles, so they must not be
  // swapped: the filter would then be shared by tabs.
  const { lifecycle, viewLifecycle } = scope;

  // The callbacks of the list inject this instead of calling `storeFor` themselves, so within one
  // lifecycle key they work on the same store.
  const storeInjectable = getInjectable({
    id: `kube-store-for(${id})`,
    lifecycle,
    // Being `async`, it turns an error thrown by `storeFor` into a rejected promise, like one from
    // a store that loads later.
    instantiate: async (di, param: ClusterTab) => storeFor(di, param as Param),
  });

  // Asks the store's API, so it can be answered only once the store is there.
  const isNamespaced = async (di: Di, param: ClusterTab) =>
    (await di.inject(storeInjectable, param)).api.isNamespaced;

  /** Those that a tab shows, while others may show more. */
  const getNamespaces = async (di: Di, param: ClusterTab): Promise<Reactive<readonly string[]>> =>
    (await isNamespaced(di, param))
      ? di.inject(selectedNamespacesForFilteringInjectionToken, param)
      : computed(() => []);

  // Belongs to the view, not to the shared data, because each tab has its own selection of
  // namespaces.
  const namespaceFilter = getNamespaceFilterBunch({
    id: `kube-list-namespace-filter-for(${id})`,
    tableId: getTableKind<Item>()(id),
    lifecycle: viewLifecycle,
    // An object without a namespace gives an empty list instead of a list that holds undefined.
    getNamespaces: (object) => [object.getNs()].filter(isDefined),
    isNamespaced,
  });

  const list = getItemListBunch<Item, ClusterTab>({
    id,
    lifecycle,
    viewLifecycle,
    // Rows are identified by the object's id, not by their position, so sorting doesn't change
    // which row is which.
    getRowId: (object) => object.getId(),
    // The subscription is tied to the computed value that is returned, so injecting the list
    // doesn't subscribe by itself; reading it in an observer does.
    items: async (di, param) => {
      const store = await di.inject(storeInjectable, param);
      const subscribeStores = await di.inject(subscribeStoresInjectionToken, param);
      // `toSorted` makes a copy. Sorting in place would reorder the array that the store handed
      // out, inside a computed value.
      const items = computed(() => store.contextItems.toSorted(byPath));
      // Replaced each time the items become observed.
      let unsubscribe = noop;

      onBecomeObserved(items, () => {
        unsubscribe = subscribeStores([store]);
      });
      // The arrow function looks up `unsubscribe` when it runs. Passing the variable itself would
      // register the initial `noop` for good.
      onBecomeUnobserved(items, () => unsubscribe());

      return items;
    },
    // Counts what the namespace filter keeps, before search or other filters. With 12 objects of
    // which 5 are in the selected namespaces, it gives 5, and the table compares that with its
    // rows.
    amountOfItems: async (di, param) => {
      const store = await di.inject(storeInjectable, param);
      const filter = await di.inject(namespaceFilter.filter, param);

      // No filter means that every object counts. It is read inside the computed value, so a new
      // selection leads to a new count.
      return computed(() => store.contextItems.filter(filter.get() ?? (() => true)).length);
    },
    // Asks about the namespaces of this tab only, so the list can be ready while others are
    // incomplete. For kinds without namespaces the store is asked with an empty list.
    isReady: async (di, param) => {
      const store = await di.inject(storeInjectable, param);
      const namespaces = await getNamespaces(di, param);

      return computed(() => store.isCompleteIn(namespaces.get()));
    },
    // Uses the same namespaces as `isReady`, so both speak of the same part of the store.
    unlistedCount: async (di, param) => {
      const store = await di.inject(storeInjectable, param);
      const namespaces = await getNamespaces(di, param);

      return computed(() => store.getUnlistedCountIn(namespaces.get()));
    },
    failedLoading: async (di, param) => {
      const store = await di.inject(storeInjectable, param);

      return computed(() => store.failedLoading);
    },
    // Errors are looked up per cluster and then per store, so those of other lists don't appear
    // here.
    loadErrors: async (di, param) => {
      const store = await di.inject(storeInjectable, param);
      const getErrors = di.inject(errorsOfStoreInjectionToken, param.clusterId);

      return computed(() => getErrors(store));
    },
    removeItems: async (di, param) => {
      const store = await di.inject(storeInjectable, param);

      return (objects) => store.removeItems(objects);
    },
  });

  // `_config` and `_private` come after the spread of `list` and would replace its own, so both
  // spread the list's version in again.
  return getInjectableBunch({
    [isKubeStoreItemListMark]: true,
    ...list,
    _config: { ...arrangement, storeFor, ...list._config },
    _private: getInjectableBunch({
      ...list._private,
      storeInjectable,
      tableId: getInjectable({
        id: `kube-resource-table-id-for(${id.replaceAll("-", "")})`,
        injectionToken: kubeResourceTableIdByPluralNameInjectionToken.for(id.replaceAll("-", "")),
        instantiate: () => list.kind,
      }),
      namespaceFilter,
      arrangement: getClusterScopedItemListBunchFor(list, { ...arrangement, scope }),
    }),
    _isKubeStoreItemListBunch: true as const,
  });
};
