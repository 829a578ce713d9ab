/*
 * Turns one description of a Kubernetes kind into the injectables of its page. The list is made
 * first, because its table id and column token tie the layout, the toolbar items and the columns
 * to the same list. The page component and the event store are contributed under the kind's
 * apiString instead. Nothing is registered here; the caller gets the bunch, along with the column
 * token for adding columns from elsewhere.
 */
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { eventStoreInjectionToken } from "#kube/kinds/event/event.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { kubeObjectStoreLifecycle } from "#kube/stores/contracts.ts";
import {
  ClusterPage,
  kubeListViewDependentStoreInjectionToken,
} from "#resources/lists/page/cluster-page.tsx";
import {
  getKubeStoreItemListBunch,
  kubeListScopeLifecycle,
} from "#resources/lists/page/kube-lists.ts";
import { KubeObjectListLayoutV2 } from "#resources/lists/page/kube-object-list-layout.tsx";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { getExportToolbarItemBunch } from "#resources/lists/toolbar/page/export-button.tsx";
import { getItemCountToolbarItemBunch } from "#resources/lists/toolbar/page/item-count.tsx";
import { getNamespaceSelectToolbarItemBunch } from "#resources/lists/toolbar/page/namespace-item.tsx";
import { getKubeObjectSearchToolbarItemBunch } from "#resources/lists/toolbar/page/search-item.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";

type View<Item extends KubeObject> = {
  /**
   * Begins the ids of the injectables made here: "pods" gives "pods-route-component" and
   * "pods-column-name".
   */
  readonly id: string;
  /** The path of its page: "/apis/resource.k8s.io/deviceclasses" */
  readonly apiString: string;
  readonly storeFor: (di: Di, param: ClusterTab) => MaybePromise<BaseKubeObjectStore<Item>>;
  /**
   * Each id becomes a key of the bunch, so of two columns with the same id only the later one
   * would remain.
   */
  readonly columns: readonly ListColumn<Item>[];
  readonly searchPlaceholder?: string;
  /**
   * Decides only whether the toolbar has the namespace select, which it does if this is left out.
   */
  readonly namespaced?: boolean;
  /**
   * Called once while the view is built, not on each render, and gets the finished page with its
   * list inside.
   */
  readonly wrapRouteComponent?: (
    Page: ComponentType<KubernetesResourcePageProps>,
  ) => ComponentType<KubernetesResourcePageProps>;
  /** The caller registers the page by itself if it is false. */
  readonly registerRoute?: boolean;
};

/**
 * Makes the page of a kind with its list and all that stands above it. The caller registers the bunch:
 *
 *     export const { bunch: deviceClassesViewBunch, tableId: deviceClassesTableId } =
 *       registerKubeResourceView({
 *         id: deviceClassesTableKind,
 *         apiString: "/apis/resource.k8s.io/deviceclasses",
 *         storeFor: (di, param) => di.inject(deviceClassStoreInjectionToken, param),
 *         columns: [nameColumn, ageColumn],
 *         namespaced: false,
 *       });
 */
export const registerKubeResourceView = <Item extends KubeObject>({
  id,
  apiString,
  storeFor,
  columns,
  searchPlaceholder = "Search…",
  namespaced = true,
  wrapRouteComponent = (Page) => Page,
  registerRoute = true,
}: View<Item>) => {
  // Has to come before the rest, which takes the table id and the contribution tokens from it.
  const listBunch = getKubeStoreItemListBunch<Item>({ id, storeFor });
  const { kind: tableId, contributables } = listBunch;

  // Wrapped out here and not during a render, so that React sees one component type for as long as
  // the view exists. The cluster and the tab arrive as props, which lets the same component serve
  // them all.
  const Page = wrapRouteComponent(
    observer(({ clusterId, resource, tabId }: KubernetesResourcePageProps) => (
      <ClusterPage clusterId={clusterId} resource={resource} tabId={tabId}>
        <KubeObjectListLayoutV2 tableId={tableId} param={{ clusterId, tabId }} isSelectable />
      </ClusterPage>
    )),
  );

  // Made even if registerRoute is false, since it is also returned by itself for a caller that
  // registers it on its own.
  const routeInjectable = getInjectable({
    id: `${id}-route-component`,
    injectionToken: kubernetesResourceComponentInjectionToken.for(apiString),
    // Gives the component, not an element; whoever injects it renders it with the props of the
    // page.
    instantiate: () => Page,
  });

  // Spreading false adds nothing to an object, so the conditional entries are simply absent from
  // the bunch when their flag is off.
  return {
    tableId,
    columnInjectionToken: contributables.columnInjectionToken,
    routeInjectable,
    bunch: getInjectableBunch({
      listBunch,
      ...(registerRoute && { routeInjectable }),
      eventStoreDependent: getInjectable({
        id: `${id}-event-store-as-dependent`,
        injectionToken: kubeListViewDependentStoreInjectionToken.for(apiString),
        lifecycle: kubeObjectStoreLifecycle,
        // Contributes the event store as one that this page depends on, besides whatever storeFor
        // gives for the kind itself.
        instantiate: (di, param) => di.inject(eventStoreInjectionToken, param),
      }),
      searchBunch: getKubeObjectSearchToolbarItemBunch({
        tableId,
        placeholder: searchPlaceholder,
      }),
      countBunch: getItemCountToolbarItemBunch({ tableId }),
      exportBunch: getExportToolbarItemBunch({ tableId }),
      ...(namespaced && { namespaceBunch: getNamespaceSelectToolbarItemBunch({ tableId }) }),
      ...Object.fromEntries(
        columns.map((column) => [
          `column_${column.id}`,
          getInjectable({
            id: `${id}-column-${column.id}`,
            injectionToken: contributables.columnInjectionToken,
            lifecycle: kubeListScopeLifecycle,
            // Every instance gets the same column object, whatever its scope, so a column must not
            // keep anything that belongs to a single cluster or tab.
            instantiate: () => column,
          }),
        ]),
      ),
    }),
  };
};
