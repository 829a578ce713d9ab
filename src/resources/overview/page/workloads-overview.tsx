/*
 * Shows the kinds of workloads of a cluster as a table in the overview, with a count and a status
 * bar for each. One injectable makes the summaries and filters them by the resources to show. The
 * rows of the table and the list of stores that the overview needs both come from it, so they
 * cover the same kinds.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { clusterResourcesToShowInjectionToken } from "#kube/clusters/contracts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { kubeListViewDependentStoreInjectionToken } from "#resources/lists/page/cluster-page.tsx";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import { kubeListScopeLifecycle } from "#resources/lists/page/kube-lists.ts";
import { showEphemeralTabInjectionToken } from "#resources/tabs/contracts.ts";
import { getTableKind } from "#ui/components/table/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import { clusterOverviewPartInjectionToken } from "../contracts.ts";
import { WorkloadStatusBar, WorkloadStatusText } from "./workload-status-bar.tsx";
import { type WorkloadSummary, workloadSummaries } from "./workload-statuses.ts";

export const workloadsInjectable = getInjectable({
  id: "workload-summaries",
  lifecycle: kubeListScopeLifecycle,
  // Waits for the stores of all kinds at once, also of those not shown, and rejects if one of them
  // does.
  instantiate: async (di, { clusterId }: ClusterTab) => {
    const shown = di.inject(clusterResourcesToShowInjectionToken, clusterId);
    const summaries = await Promise.all(workloadSummaries.map((get) => get(di, clusterId)));

    // The set is asked inside the computed value, not once beforehand, so that the rows can follow
    // when the resources to show change.
    return computed(() => summaries.filter(({ resource }) => shown.has(resource)));
  },
});

export const workloadsOverviewTableKind = getTableKind<WorkloadSummary>()("workloads-overview");

/** All workloads of a cluster, a row for each kind. */
export const workloadsOverviewBunch = getItemListBunch<WorkloadSummary, ClusterTab>({
  id: workloadsOverviewTableKind,
  items: (di, tab) => di.inject(workloadsInjectable, tab),
  // Each kind has a resource of its own, so this is unique.
  getRowId: ({ resource }) => resource,
  lifecycle: kubeListScopeLifecycle,
});

export const workloadsOverviewTableId = workloadsOverviewBunch.kind;
/**
 * Lets other features add a column, which its orderNumber places among the 10, 20 and 30 below.
 */
export const workloadsOverviewColumnInjectionToken =
  workloadsOverviewBunch.contributables.columnInjectionToken;

export const workloadsOverviewColumns = getInjectable({
  id: "workloads-overview-columns",
  injectionToken: workloadsOverviewBunch.contributables.columnsInjectionToken,
  instantiate: () => [
    {
      id: "name",
      orderNumber: 10,
      header: "Workloads",
      size: 160,
      content: ({ title }) => title,
    },
    {
      id: "count",
      orderNumber: 20,
      header: "Count",
      size: 80,
      // Those that could not be read, or have not been yet, are not none.
      content: ({ status, store }) => (store.isComplete ? status.get().length : undefined),
    },
    {
      id: "status",
      orderNumber: 30,
      header: "Status",
      size: 300,
      // The bar and the text get the whole summary and read its status themselves. As both are
      // observers, a change of status needs no new render of the table around them.
      content: (workload) => (
        <Div $flex={{ verticalAlign: "center", gap: "m" }}>
          <WorkloadStatusBar workload={workload} $flexChild />
          <WorkloadStatusText workload={workload} />
        </Div>
      ),
    },
  ],
});

/**
 * A click on a row opens the list of that kind in a tab, as a row stands for a kind and has no
 * single object with details.
 */
const WorkloadsOverview = observer(({ clusterId, tabId }: ClusterTab) => {
  const showTab = useInject(showEphemeralTabInjectionToken);

  return (
    <ItemListLayoutV2
      tableId={workloadsOverviewTableId}
      param={{ clusterId, tabId }}
      resizableColumnId="status"
      onDetails={({ resource }) => showTab({ clusterId, resource })}
      tableProps={{ fitsRows: true }}
    />
  );
});

export const workloadsOfOverview = getInjectable({
  id: "workloads-of-cluster-overview",
  injectionToken: clusterOverviewPartInjectionToken,
  instantiate: () => ({ orderNumber: 20, Component: WorkloadsOverview }),
});

export const workloadStoresOfOverview = getInjectable({
  id: "workload-stores-of-cluster-overview",
  injectionToken: kubeListViewDependentStoreInjectionToken.for("/overview"),
  lifecycle: kubeListScopeLifecycle,
  // Passes on the stores of the kinds shown, in a computed value that changes along with the rows.
  // A kind that is filtered out thus doesn't have its store named as needed by the page.
  instantiate: async (di, tab) => {
    const workloads = await di.inject(workloadsInjectable, tab);

    return computed(() => workloads.get().map(({ store }) => store));
  },
});
