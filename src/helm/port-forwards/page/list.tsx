import { computed } from "mobx";
import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { Centred } from "#resources/lists/page/centred.tsx";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import {
  getClusterScopedItemListBunchFor,
  kubeListScopeLifecycle,
  kubeListScopeStorageKey,
  kubeListViewScopeLifecycle,
} from "#resources/lists/page/kube-lists.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { toListColumn } from "#resources/lists/page/value-columns.tsx";
import { getExportToolbarItemBunch } from "#resources/lists/toolbar/page/export-button.tsx";
import { getItemCountToolbarItemBunch } from "#resources/lists/toolbar/page/item-count.tsx";
import { getSearchInputToolbarItemBunch } from "#resources/lists/toolbar/page/search-item.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { menuOfActions } from "#ui/components/menus/menu-actions.tsx";
import { Span } from "#ui/elements/elements.ts";
import {
  openPortForwardInjectionToken,
  type PortForwardItem,
  portForwardStoreInjectionToken,
} from "../contracts.ts";
import { PortForwardActions, PortForwardMenu } from "./menu.tsx";

export const portForwardsScopeLifecycle = kubeListScopeLifecycle;
export const portForwardsScopeStorageKey = kubeListScopeStorageKey;

const list = getItemListBunch<PortForwardItem, ClusterTab>({
  id: "port-forwards",
  lifecycle: portForwardsScopeLifecycle,
  viewLifecycle: kubeListViewScopeLifecycle,
  getRowId: (portForward) => portForward.getId(),
  items: (di, { clusterId }) => {
    const store = di.inject(portForwardStoreInjectionToken, clusterId);

    return computed(() => store.items);
  },
  isReady: (di, { clusterId }) => {
    const store = di.inject(portForwardStoreInjectionToken, clusterId);

    return computed(() => store.isLoaded);
  },
  removeItems: (di, { clusterId }) =>
    di.inject(portForwardStoreInjectionToken, clusterId).removeItems,
});

export const portForwardsTableKind = list.kind;
export const portForwardsTableId = list.kind;
export const portForwardsColumnInjectionToken = list.contributables.columnInjectionToken;
export const portForwardsColumnsInjectionToken = list.contributables.columnsInjectionToken;

const columns: readonly ListColumn<PortForwardItem>[] = [
  { ...toListColumn<PortForwardItem>(["Name", 240, (item) => item.getName()]), minSize: 120 },
  toListColumn(["Namespace", 160, ({ namespace }) => namespace]),
  toListColumn(["Kind", 90, ({ kind }) => kind]),
  toListColumn(["Pod Port", 90, ({ port }) => port]),
  toListColumn(["Local Port", 100, ({ forwardPort }) => forwardPort || undefined]),
  toListColumn(["Protocol", 90, ({ protocol = "http" }) => protocol]),
  getStatusColumn(({ status = "Active" }) => status),
];

export const portForwardsList = getInjectableBunch({
  ...list,
  arrangement: getClusterScopedItemListBunchFor(list),
  columns: getInjectableBunch(
    columns.map((column, index) =>
      getInjectable({
        id: `port-forwards-${column.id}-column`,
        injectionToken: portForwardsColumnInjectionToken,
        lifecycle: portForwardsScopeLifecycle,
        instantiate: () => ({ orderNumber: 10 * (index + 1), ...column }),
      }),
    ),
  ),
  search: getSearchInputToolbarItemBunch<PortForwardItem, ClusterTab>({
    tableId: list.kind,
    placeholder: "Search Port Forwards",
    lifecycle: portForwardsScopeLifecycle,
    storageKey: portForwardsScopeStorageKey,
    searchFilters: [
      ({ name, namespace, port, forwardPort }) => [name, namespace, port, forwardPort],
    ],
  }),
  export: getExportToolbarItemBunch({ tableId: list.kind }),
  itemCount: getItemCountToolbarItemBunch({ tableId: list.kind }),
});

const PortForwardsPage = observer(({ clusterId, resource, tabId }: KubernetesResourcePageProps) => {
  const open = useInject(openPortForwardInjectionToken);
  const store = useInject(portForwardStoreInjectionToken, clusterId);

  if (store.isLoaded && store.items.length === 0) {
    return (
      <Centred>
        <Span $font={{ bold: true }}>No ports are forwarded.</Span>
        <Span>The details of pods and services offer to forward theirs.</Span>
      </Centred>
    );
  }

  return (
    <ClusterPage clusterId={clusterId} resource={resource} tabId={tabId}>
      <ItemListLayoutV2
        tableId={list.kind}
        param={{ clusterId, tabId }}
        isSelectable
        onDetails={(portForward) =>
          portForward.status === "Disabled" ? undefined : open(portForward)
        }
        renderItemMenu={(portForward) => (
          <PortForwardMenu clusterId={clusterId} portForward={portForward} />
        )}
        rowDropDownMenu={(portForward) =>
          menuOfActions(<PortForwardActions clusterId={clusterId} portForward={portForward} />)
        }
      />
    </ClusterPage>
  );
});

export const portForwardsPageInjectable = getInjectable({
  id: "port-forwards-page",
  injectionToken: kubernetesResourceComponentInjectionToken.for("/port-forwards"),
  instantiate: () => PortForwardsPage,
});
