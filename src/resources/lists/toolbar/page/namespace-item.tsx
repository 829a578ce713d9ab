/*
 * Puts the namespace selector into the toolbar of a list. The bunch registers one item for the
 * given table, and its component passes the cluster and the tab from the list's param on to the
 * selector.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { NamespaceSelectFilter } from "#resources/lists/namespaces/page/namespace-select-filter.tsx";
import {
  itemListHeaderToolbarItemInjectionToken,
  type ListPartProps,
} from "#resources/lists/page/list-tokens.ts";
import type { AnyTableKind } from "#ui/components/table/contracts.ts";

const NamespaceItem = ({ param }: ListPartProps) => {
  // The param has to be that of a list in a cluster's tab, as both ids are taken from it.
  const { clusterId, tabId }: ClusterTab = param;

  return <NamespaceSelectFilter clusterId={clusterId} tabId={tabId} />;
};

/** Lets users choose above a list whose namespaces it shows. */
export const getNamespaceSelectToolbarItemBunch = ({
  tableId,
}: {
  readonly tableId: AnyTableKind;
}) =>
  getInjectableBunch({
    toolbarItem: getInjectable({
      id: `namespace-select-toolbar-item-for(${tableId})`,
      injectionToken: itemListHeaderToolbarItemInjectionToken.for(tableId),
      instantiate: () => ({ orderNumber: 10, Component: NamespaceItem }),
    }),
  });
