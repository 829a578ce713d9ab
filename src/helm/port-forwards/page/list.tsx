/*
 * Lists the forwards of one cluster as a page of its resources. `portForwardsList` declares where
 * the rows come from, their columns, search and removal, all backed by the port-forward store of
 * the cluster. The page then names that list by its table id and adds what a click on a row and
 * its menus do. Rows follow the store through computed values, so nothing here has to refresh
 * them.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getClusterItemList } from "#helm/lists/page/contracts.ts";
import { Centred } from "#resources/lists/page/centred.tsx";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import {
  kubeListScopeLifecycle,
  kubeListScopeStorageKey,
} from "#resources/lists/page/kube-lists.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { toListColumn } from "#resources/lists/page/value-columns.tsx";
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

/**
 * The defaults cover records that leave out a field: a missing protocol reads as "http" and a
 * missing status as "Active". A local port of 0 is no real port, so it gives undefined instead of
 * a number.
 */
const columns: readonly ListColumn<PortForwardItem>[] = [
  { ...toListColumn<PortForwardItem>(["Name", 240, (item) => item.getName()]), minSize: 120 },
  toListColumn(["Namespace", 160, ({ namespace }) => namespace]),
  toListColumn(["Kind", 90, ({ kind }) => kind]),
  toListColumn(["Pod Port", 90, ({ port }) => port]),
  toListColumn(["Local Port", 100, ({ forwardPort }) => forwardPort || undefined]),
  toListColumn(["Protocol", 90, ({ protocol = "http" }) => protocol]),
  getStatusColumn(({ status = "Active" }) => status),
];

export const portForwardsList = getClusterItemList<PortForwardItem>({
  id: "port-forwards",
  // Rows are told apart by the id of the forward, which the menu also uses for its element id.
  getRowId: (portForward) => portForward.getId(),
  // The store is looked up once for the cluster, while its items are read inside `computed`, so
  // that a change of them is noticed.
  items: (di, { clusterId }) => {
    const store = di.inject(portForwardStoreInjectionToken, clusterId);

    return computed(() => store.items);
  },
  // Kept apart from the items, so that an empty list that is still loading can be told from one
  // that has nothing in it.
  isReady: (di, { clusterId }) => {
    const store = di.inject(portForwardStoreInjectionToken, clusterId);

    return computed(() => store.isLoaded);
  },
  // The function is handed over detached from its store, so it must keep working when it isn't
  // called as a method of it.
  removeItems: (di, { clusterId }) =>
    di.inject(portForwardStoreInjectionToken, clusterId).removeItems,
  columns,
  // Both ports can be searched: a forward from 8080 to port 80 is offered under either number.
  getSearchedTexts: ({ name, namespace, port, forwardPort }) => [
    name,
    namespace,
    port,
    forwardPort,
  ],
});

/**
 * Both names hold the same value, the kind of the list, and the page below uses it as the table
 * id.
 */
export const portForwardsTableKind = portForwardsList.kind;
export const portForwardsTableId = portForwardsList.kind;
export const portForwardsColumnInjectionToken =
  portForwardsList.contributables.columnInjectionToken;
export const portForwardsColumnsInjectionToken =
  portForwardsList.contributables.columnsInjectionToken;

const PortForwardsPage = observer(({ clusterId, resource, tabId }: KubernetesResourcePageProps) => {
  const open = useInject(openPortForwardInjectionToken);
  const store = useInject(portForwardStoreInjectionToken, clusterId);

  // Waits for the store to be loaded, as the hint would otherwise show for a moment although there
  // are saved forwards. Until then the ordinary list is rendered.
  if (store.isLoaded && store.items.length === 0) {
    return (
      <Centred>
        <Span $font={{ bold: true }}>No ports are forwarded.</Span>
        <Span>The details of pods and services offer to forward theirs.</Span>
      </Centred>
    );
  }

  // A click on a row opens the forward in the browser, except for a Disabled one, which has no
  // running address to open. The two menus share `PortForwardActions`, so their items can't drift
  // apart.
  return (
    <ClusterPage clusterId={clusterId} resource={resource} tabId={tabId}>
      <ItemListLayoutV2
        tableId={portForwardsTableId}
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
  // Gives the component itself, not an element, so the cluster and tab come in as props when it is
  // rendered.
  instantiate: () => PortForwardsPage,
});
