/*
 * Builds the pages that list the repositories and clusters Argo CD stores in labelled secrets. A
 * generic function makes a page from a class, a label selector and columns, and is called once for
 * each of the two. Its data starts with the cluster's projects, whose namespaces decide where
 * secrets are looked up. The outcome is one loadable result, from which the list takes its items,
 * its readiness and its failure, and the failure message takes its error.
 */
import { uniq } from "es-toolkit";
import { computed } from "mobx";
import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isLoading, type Loadable, loading } from "#core/utilities/reactive/loadable.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { argoClustersPath, argoRepositoriesPath } from "#dashboards/gitops/contracts.ts";
import type { KubeObject, KubeObjectConstructor } from "#kube/api/kube-object.ts";
import { appProjectsKindBunch } from "#kube/kinds/argo/argo-cd.ts";
import {
  ArgoCluster,
  ArgoRepository,
  argoClusterSecretSelector,
  argoRepositorySecretSelector,
} from "#kube/kinds/argo/argo-secrets.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import { kubernetesNamespacedResourcesForClusterInjectionToken } from "#kube/resource-sources/contracts.ts";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import { toListColumn, type ValueColumn } from "#resources/lists/page/value-columns.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { Div, Span } from "#ui/elements/elements.ts";
import { followKinds } from "../followed-kinds.ts";

/** Declares a page of what Argo CD keeps in secrets of one type. None of it leads to the secrets themselves. */
const getSecretPage = <Item extends KubeObject>({
  id,
  path,
  things,
  KubeClass,
  labelSelector,
  columns,
}: {
  /**
   * Goes into the ids of the injectables, as in "secrets-of-argo-clusters" and
   * "argo-clusters-columns", so each page needs its own.
   */
  readonly id: string;
  /**
   * Selects the token under which the page component is registered.
   */
  readonly path: string;
  /**
   * A plural noun, placed in the middle of the failure sentence.
   */
  readonly things: string;
  readonly KubeClass: KubeObjectConstructor<Item>;
  /**
   * Narrows the lookup to secrets of one type; it has to fit KubeClass, whose getters the columns
   * call.
   */
  readonly labelSelector: string;
  readonly columns: readonly ValueColumn<Item>[];
}) => {
  const secretsInjectable = getInjectable({
    id: `secrets-of-${id}`,
    lifecycle: clusterTabLifecycle,
    instantiate: async (di, { clusterId }: ClusterTab) => {
      const getResources = di.inject(
        kubernetesNamespacedResourcesForClusterInjectionToken,
        clusterId,
      );
      // Waits for the followed projects first, because the namespaces below are derived from their
      // items.
      const projects = await followKinds(di, clusterId, [appProjectsKindBunch]);
      // Argo CD reads its secrets only where its projects are, so nobody needs a right to see others.
      const namespaces = computed(() =>
        uniq(projects.items.get().map((project) => project.getNs() ?? "")),
      );
      // The namespaces go in as a computed value, not a snapshot. Three projects, two in "argocd"
      // and one in "team-a", give these two namespaces once each.
      const secrets = getResources({ KubeClass, labelSelector, namespaces });

      // Until the projects are loaded their namespaces are unknown, and a result for an empty list
      // of namespaces would look like "no secrets". Loading is reported instead.
      return computed(
        (): Loadable<Result<readonly Item[]>> =>
          projects.areLoaded.get() ? secrets.get() : loading(),
      );
    },
  });

  const list = getItemListBunch<Item, ClusterTab>({
    id,
    lifecycle: clusterTabLifecycle,
    getRowId: (item) => item.getId(),
    items: async (di, tab) => {
      const secrets = await di.inject(secretsInjectable, tab);

      return computed(() => {
        const current = secrets.get();

        // Both loading and failure give an empty list here; isReady and failedLoading tell the two
        // apart.
        return !isLoading(current) && current.value.isOk ? current.value.value : [];
      });
    },
    isReady: async (di, tab) => {
      const secrets = await di.inject(secretsInjectable, tab);

      // A failed result counts as ready too, since waiting is over either way.
      return computed(() => !isLoading(secrets.get()));
    },
    failedLoading: async (di, tab) => {
      const secrets = await di.inject(secretsInjectable, tab);

      return computed(() => {
        const current = secrets.get();

        // True just for a finished result that is an error, so loading isn't mistaken for failure.
        return !isLoading(current) && !current.value.isOk;
      });
    },
  });

  // Reads the same loadable as the list, so the error shown belongs to the failure the list
  // reports. As an observer it follows later changes.
  const Failure = observer((tab: ClusterTab) => {
    const current = useInject(secretsInjectable, tab).get();
    // The checks go in this order because a value exists only after loading, and an error only
    // when the result isn't ok.
    const error = isLoading(current) || current.value.isOk ? undefined : current.value.error;

    return (
      <>
        <Span $font={{ bold: true }}>
          Argo CD keeps its {things} in secrets, and these could not be read.
        </Span>
        <Div $textSelectable>{formatUnknownError(error)}</Div>
      </>
    );
  });

  const Page = ({ clusterId, tabId, resource }: KubernetesResourcePageProps) => (
    <ClusterPage clusterId={clusterId} tabId={tabId} resource={resource}>
      <ItemListLayoutV2
        tableId={list.kind}
        param={{ clusterId, tabId }}
        resizableColumnId="address"
        failedToLoadMessage={<Failure clusterId={clusterId} tabId={tabId} />}
      />
    </ClusterPage>
  );

  // Keeps the list's own injectables and adds the data source, the page and the columns, so that
  // one export carries all a page consists of.
  return getInjectableBunch({
    ...list,
    secretsInjectable,
    page: getInjectable({
      id: `page-of-${id}`,
      injectionToken: kubernetesResourceComponentInjectionToken.for(path),
      // Returns the component itself, not an element; it gets its props when rendered.
      instantiate: () => Page,
    }),
    columns: getInjectable({
      id: `${id}-columns`,
      injectionToken: list.contributables.columnsInjectionToken,
      // The index becomes the order number, so columns keep the order in which they were declared.
      instantiate: () =>
        columns.map((column, index) => ({ orderNumber: index, ...toListColumn(column) })),
    }),
  });
};

/**
 * Each column is a header, a width and a getter of ArgoRepository; what the page shows of a secret
 * is limited to these getters.
 */
export const argoRepositoriesPage = getSecretPage({
  id: "argo-repositories",
  path: argoRepositoriesPath,
  things: "repositories",
  KubeClass: ArgoRepository,
  labelSelector: argoRepositorySecretSelector,
  columns: [
    ["Name", 200, (repository) => repository.getRepoName()],
    ["Address", 350, (repository) => repository.getUrl()],
    ["Type", 100, (repository) => repository.getRepoType()],
    ["Project", 150, (repository) => repository.getProject()],
  ],
});

/**
 * Here the address is the cluster's server, under the same header as a repository's URL.
 */
export const argoClustersPage = getSecretPage({
  id: "argo-clusters",
  path: argoClustersPath,
  things: "clusters",
  KubeClass: ArgoCluster,
  labelSelector: argoClusterSecretSelector,
  columns: [
    ["Name", 200, (cluster) => cluster.getClusterName()],
    ["Address", 350, (cluster) => cluster.getServer()],
    ["Project", 150, (cluster) => cluster.getProject()],
  ],
});
