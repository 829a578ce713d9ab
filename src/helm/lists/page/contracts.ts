/*
 * Builds the injectables of a list scoped to a cluster out of one configuration. The base list
 * comes first, because its kind and its token for columns are what the other parts attach to.
 * Around it are put the arrangement, the columns, a search field, an export button and an item
 * count.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { SearchFilter } from "#core/utilities/texts/search.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { getItemListBunch, type ItemListConfig } from "#resources/lists/page/item-list-bunch.ts";
import {
  getClusterScopedItemListBunchFor,
  kubeListScopeLifecycle,
  kubeListScopeStorageKey,
  kubeListViewScopeLifecycle,
} from "#resources/lists/page/kube-lists.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { getExportToolbarItemBunch } from "#resources/lists/toolbar/page/export-button.tsx";
import { getItemCountToolbarItemBunch } from "#resources/lists/toolbar/page/item-count.tsx";
import { getSearchInputToolbarItemBunch } from "#resources/lists/toolbar/page/search-item.tsx";

/** Declares a list of what a cluster has besides its objects. Users can search, arrange and export it as those. */
export const getClusterItemList = <Item>({
  columns,
  getSearchedTexts,
  ...config
}: Omit<ItemListConfig<Item, ClusterTab>, "lifecycle" | "viewLifecycle"> & {
  /** In their order. */
  readonly columns: readonly ListColumn<Item>[];
  /**
   * Becomes the one filter of the search field.
   */
  readonly getSearchedTexts: SearchFilter<Item>;
}) => {
  const list = getItemListBunch<Item, ClusterTab>({
    ...config,
    lifecycle: kubeListScopeLifecycle,
    viewLifecycle: kubeListViewScopeLifecycle,
  });
  // The search, the export and the count find their table by this id, so they have to get the same
  // one.
  const tableId = list.kind;

  return getInjectableBunch({
    ...list,
    arrangement: getClusterScopedItemListBunchFor(list),
    columns: getInjectableBunch(
      columns.map((column, index) =>
        getInjectable({
          id: `${config.id}-${column.id}-column`,
          injectionToken: list.contributables.columnInjectionToken,
          lifecycle: kubeListScopeLifecycle,
          // The columns get the numbers 10, 20, 30 and so on, which leaves room for others in
          // between. As the column is spread last, an order number of its own would win.
          instantiate: () => ({ orderNumber: 10 * (index + 1), ...column }),
        }),
      ),
    ),
    search: getSearchInputToolbarItemBunch<Item, ClusterTab>({
      tableId,
      lifecycle: kubeListViewScopeLifecycle,
      storageKey: kubeListScopeStorageKey,
      searchFilters: [getSearchedTexts],
    }),
    export: getExportToolbarItemBunch({ tableId }),
    itemCount: getItemCountToolbarItemBunch({ tableId }),
  });
};
