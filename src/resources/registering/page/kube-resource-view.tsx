/*
 * Turns the description of a list into one bunch of injectables: the list, its page, its toolbar,
 * its columns and the event store that the view depends on. The list bunch comes first, because
 * its table id ties the page and the toolbar to it and its token receives the columns. The API
 * path in turn ties the page and the event store to the tab that shows them. Callers register the
 * bunch and can use the returned table id and column token to contribute more.
 */
import { identity } from "es-toolkit";
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { eventStoreInjectionToken } from "#kube/kinds/event/event.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { kubeObjectStoreLifecycle } from "#kube/stores/contracts.ts";
import { kubeListViewDependentStoreInjectionToken } from "#resources/lists/page/cluster-page.tsx";
import { getListPage } from "#resources/lists/page/kind-list.tsx";
import {
  getKubeStoreItemListBunch,
  kubeListScopeLifecycle,
} from "#resources/lists/page/kube-lists.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { getToolbarBunch } from "./toolbar.ts";

type Page = ComponentType<KubernetesResourcePageProps>;

export type KubeResourceView<Item extends KubeObject> = {
  /** That of the table, with which all others begin. */
  readonly id: string;
  /** Where the page is: "/apis/resource.k8s.io/deviceclasses". */
  readonly apiString: string;
  readonly storeFor: (di: Di, tab: ClusterTab) => MaybePromise<BaseKubeObjectStore<Item>>;
  /**
   * Column ids must differ within a view. Each becomes a key of the bunch, so of two columns with
   * the same id only the later one would remain.
   */
  readonly columns: readonly ListColumn<Item>[];
  readonly searchPlaceholder?: string | undefined;
  /**
   * Only false leaves out the namespace select; when not given, it counts as true.
   */
  readonly namespaced?: boolean | undefined;
  /**
   * Taken from the parameters of getListPage, so that the two types cannot drift apart.
   */
  readonly newObject?: Parameters<typeof getListPage>[0]["newObject"];
  readonly wrapRouteComponent?: ((Page: Page) => Page) | undefined;
  /** Otherwise the caller registers the page, which is given back besides the bunch. */
  readonly registerRoute?: boolean | undefined;
};

/** Declares the page of a kind with its list, its toolbar and its columns. The bunch is to be registered. */
export const registerKubeResourceView = <Item extends KubeObject>({
  id,
  apiString,
  storeFor,
  columns,
  searchPlaceholder = "Search…",
  namespaced = true,
  newObject,
  wrapRouteComponent = identity,
  registerRoute = true,
}: KubeResourceView<Item>) => {
  const listBunch = getKubeStoreItemListBunch<Item>({ id, storeFor });
  const tableId = listBunch.kind;
  const { columnInjectionToken } = listBunch.contributables;
  // Wrapped once per declaration, not per injection or render. React remounts a subtree when its
  // component type changes, so the page needs a stable identity to keep its state.
  const ListPage = wrapRouteComponent(getListPage({ tableId, resource: apiString, newObject }));

  // Built even when registerRoute is false, because the caller then gets it from the result and
  // registers it.
  const routeInjectable = getInjectable2({
    id: `${id}-route-component`,
    injectionToken: kubernetesResourceComponentInjectionToken.for(apiString),
    instantiate: () => () => ListPage,
  });

  // The prefix keeps column keys apart from the fixed ones: a column "age" is stored as
  // "column_age" and cannot replace the list or the toolbar, though the columns are spread last.
  const bunch = getInjectableBunch({
    listBunch,
    ...(registerRoute && { routeInjectable }),
    eventStoreDependent: getInjectable({
      id: `${id}-event-store-as-dependent`,
      injectionToken: kubeListViewDependentStoreInjectionToken.for(apiString),
      lifecycle: kubeObjectStoreLifecycle,
      instantiate: (di, tab) => di.inject(eventStoreInjectionToken, tab),
    }),
    toolbarBunch: getToolbarBunch({ tableId, searchPlaceholder, isNamespaced: namespaced }),
    ...Object.fromEntries(
      columns.map((column) => [
        `column_${column.id}`,
        getInjectable({
          id: `${id}-column-${column.id}`,
          injectionToken: columnInjectionToken,
          lifecycle: kubeListScopeLifecycle,
          // Every list scope gets the same column object, so state kept in it would be shared
          // between lists.
          instantiate: () => column,
        }),
      ]),
    ),
  });

  return { bunch, tableId, columnInjectionToken, routeInjectable };
};
