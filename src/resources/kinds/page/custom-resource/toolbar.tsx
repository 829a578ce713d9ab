/*
 * Fills the toolbar above the table of custom resources with a namespace filter, a search,
 * subscription errors, an export and a count. Every item is bound to the one table id, so the same
 * items serve whichever kind the table shows.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { NamespaceSelectFilter } from "#resources/lists/namespaces/page/namespace-select-filter.tsx";
import {
  itemListHeaderToolbarItemInjectionToken,
  type ListPartProps,
} from "#resources/lists/page/list-tokens.ts";
import { getExportToolbarItemBunch } from "#resources/lists/toolbar/page/export-button.tsx";
import { getItemCountToolbarItemBunch } from "#resources/lists/toolbar/page/item-count.tsx";
import {
  getSearchInputToolbarItemBunch,
  getTextsOfObject,
} from "#resources/lists/toolbar/page/search-item.tsx";
import { getSubscriptionErrorsToolbarItemBunch } from "#resources/lists/toolbar/page/subscription-errors-item.tsx";
import {
  type CustomResourcesParam,
  customResourceStoreInjectable,
  customResourcesScopeStorageKey,
  customResourcesViewLifecycle,
  customResourcesTableId as tableId,
} from "./custom-resource-list.tsx";

/**
 * Whether a kind has namespaces is known only from its API, so this needs the store first. For a
 * kind that spans the whole cluster it renders nothing.
 */
const NamespacesOfNamespaced = ({ param }: ListPartProps) => {
  const { clusterId, tabId }: CustomResourcesParam = param;
  const { api } = useInject(customResourceStoreInjectable, param);

  return api.isNamespaced && <NamespaceSelectFilter clusterId={clusterId} tabId={tabId} />;
};

export const namespaceItem = getInjectable({
  id: "custom-resources-namespace-select-toolbar-item",
  injectionToken: itemListHeaderToolbarItemInjectionToken.for(tableId),
  instantiate: () => ({ orderNumber: 10, Component: NamespacesOfNamespaced }),
});
/**
 * The lifecycle tells tabs apart while the storage key does not, so the key is the same for two
 * tabs with the same kind.
 */
export const searchItem = getSearchInputToolbarItemBunch({
  tableId,
  lifecycle: customResourcesViewLifecycle,
  storageKey: customResourcesScopeStorageKey,
  searchFilters: [getTextsOfObject],
});
export const subscriptionErrorsItem = getSubscriptionErrorsToolbarItemBunch({ tableId });
export const exportItem = getExportToolbarItemBunch({ tableId });
export const countItem = getItemCountToolbarItemBunch({ tableId });
