/*
 * Builds the table of Helm releases and the page around it, and registers both with the container.
 * The list definition says where rows, readiness and load errors come from for a given tab, and
 * its kind ties the namespace filter, the toolbar items and the rendered layout to the same table.
 * The page component reads the release shown in the details panel of its tab and turns clicks on
 * rows into show or hide calls. Failures are kept per cluster, so tabs of one cluster share them,
 * while the details state is kept per tab.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getClusterItemList } from "#helm/lists/page/contracts.ts";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import {
  kubeListScopeLifecycle,
  kubeListScopeStorageKey,
  kubeListViewScopeLifecycle,
} from "#resources/lists/page/kube-lists.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { LoadFailure } from "#resources/lists/page/load-failure.tsx";
import { getNamespaceFilterBunch } from "#resources/lists/page/namespace-filter.ts";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { toListColumn } from "#resources/lists/page/value-columns.tsx";
import { getNamespaceSelectToolbarItemBunch } from "#resources/lists/toolbar/page/namespace-item.tsx";
import { getSubscriptionErrorsToolbarItemBunch } from "#resources/lists/toolbar/page/subscription-errors-item.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { menuOfActions } from "#ui/components/menus/menu-actions.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import {
  type HelmReleaseRecord,
  helmReleaseDetailsStateInjectionToken,
  helmReleasesInjectionToken,
  hideHelmReleaseDetailsPanelInjectionToken,
  releasesInjectionToken,
  showHelmReleaseDetailsPanelInjectionToken,
} from "../contracts.ts";
import { HelmReleaseActions, HelmReleaseMenu } from "./release-menu.tsx";
import { areReleasesOfTabListedInjectable, failuresOfReleasesInjectable } from "./releases.ts";

export const helmReleasesScopeLifecycle = kubeListScopeLifecycle;
export const helmReleasesScopeStorageKey = kubeListScopeStorageKey;

/**
 * Most columns come from a title, a width and a getter. The name column is spread into a new
 * object because it also needs a minimum width of 120.
 */
const columns: readonly ListColumn<HelmReleaseRecord>[] = [
  {
    ...toListColumn<HelmReleaseRecord>(["Name", 240, (release) => release.getName()]),
    minSize: 120,
  },
  toListColumn(["Namespace", 160, (release) => release.getNs()]),
  toListColumn(["Chart", 200, (release) => release.getChart()]),
  toListColumn(["Revision", 90, (release) => release.getRevision()]),
  toListColumn(["Version", 100, (release) => release.getVersion()]),
  toListColumn(["App Version", 110, (release) => release.appVersion]),
  getStatusColumn((release) => release.getStatus()),
  {
    id: "updated",
    header: "Updated",
    size: 90,
    // The component gets the timestamp and not a finished text, so the shown age can move on
    // without new release data.
    content: ({ updated }) => <ReactiveDuration timestamp={updated} />,
    rawContent: ({ updated }) => updated,
    // The sign is turned round so that an ascending sort puts the latest update first: a release
    // updated at 12:00 gives a smaller number than one updated at 11:00.
    sortingCallback: ({ updated }) => -new Date(updated).getTime(),
  },
];

const list = getClusterItemList<HelmReleaseRecord>({
  id: "helm-releases",
  getRowId: (release) => release.getId(),
  // The releases are asked for with the whole tab as key, while the failures below need only the
  // cluster id.
  items: (di, tab) => di.inject(helmReleasesInjectionToken, tab),
  // Without this, an empty array would look the same whether a cluster has no releases or has not
  // answered yet.
  isReady: (di, tab) => di.inject(areReleasesOfTabListedInjectable, tab),
  // One recorded failure is enough for this to be true, even when other namespaces did answer and
  // their releases are among the items.
  failedLoading: (di, { clusterId }) => {
    const failures = di.inject(failuresOfReleasesInjectable, clusterId);

    return computed(() => failures.get().length > 0);
  },
  loadErrors: (di, { clusterId }) => di.inject(failuresOfReleasesInjectable, clusterId),
  columns,
  // The search looks at the raw chart field and not at getChart(), which the column shows. With a
  // chart of "nginx-15.0.0", a search can therefore match the chart's version as well as its name.
  getSearchedTexts: (release) => [
    release.getName(),
    release.getNs(),
    release.chart,
    release.getStatus(),
  ],
});

/**
 * The kind and the table id are the same value, so whatever refers to this table by either of them
 * must keep using list.kind.
 */
export const helmReleasesTableKind = list.kind;
export const helmReleasesTableId = list.kind;
export const helmReleasesColumnInjectionToken = list.contributables.columnInjectionToken;
export const helmReleasesColumnsInjectionToken = list.contributables.columnsInjectionToken;

export const helmReleasesList = getInjectableBunch({
  ...list,
  namespaceFilter: getNamespaceFilterBunch({
    id: "helm-releases-namespace-filter",
    tableId: list.kind,
    lifecycle: kubeListViewScopeLifecycle,
    // A release lives in exactly one namespace, but the filter takes a list, hence the array of
    // one.
    getNamespaces: (release) => [release.getNs()],
  }),
  namespaceSelect: getNamespaceSelectToolbarItemBunch({ tableId: list.kind }),
  failures: getSubscriptionErrorsToolbarItemBunch({ tableId: list.kind }),
});

const HelmReleases = observer(({ clusterId, resource, tabId }: KubernetesResourcePageProps) => {
  // Undefined while this tab shows no release. Reading it within the observer draws the page again
  // when the panel changes.
  const shown = useInject(helmReleaseDetailsStateInjectionToken, tabId).get();
  const show = useInject(showHelmReleaseDetailsPanelInjectionToken, tabId);
  const hide = useInject(hideHelmReleaseDetailsPanelInjectionToken, tabId);
  const failures = useInject(failuresOfReleasesInjectable, clusterId).get();
  // Trying again invalidates the releases of the cluster, so it renews the list for other tabs of
  // that cluster too.
  const { invalidate } = useInject(releasesInjectionToken, { clusterId });
  // Compares name and namespace but not the revision, so a release stays marked after an upgrade
  // gives it a new one. With nothing shown, the name is compared with undefined and the second
  // half is not reached.
  const isShown = ({ name, namespace }: HelmReleaseRecord) =>
    name === shown?.name && namespace === shown.namespace;

  // A click on the row whose details are open closes them, and a click on another row replaces
  // them. The cluster id is added to the release because the details panel stores it along with
  // name and namespace.
  return (
    <ClusterPage clusterId={clusterId} resource={resource} tabId={tabId}>
      <ItemListLayoutV2
        tableId={list.kind}
        param={{ clusterId, tabId }}
        failedToLoadMessage={
          <LoadFailure clusterId={clusterId} errors={failures} tryAgain={invalidate} />
        }
        isDetailsItem={isShown}
        renderItemMenu={(release) => (
          <HelmReleaseMenu clusterId={clusterId} release={release} hideDetails={hide} />
        )}
        rowDropDownMenu={(release) =>
          menuOfActions(
            <HelmReleaseActions clusterId={clusterId} release={release} hideDetails={hide} />,
          )
        }
        onDetails={(release) => (isShown(release) ? hide() : show({ ...release, clusterId }))}
      />
    </ClusterPage>
  );
});

export const helmReleasesPageInjectable = getInjectable({
  id: "helm-releases-page",
  injectionToken: kubernetesResourceComponentInjectionToken.for("/helm/releases"),
  instantiate: () => HelmReleases,
});
