/*
 * Builds the list page of applications so that it need not wait for the pods. The Pods and Status
 * columns are wrapped, and their cells show an ellipsis until the pod store of the tab's cluster
 * is complete. The other columns show their values at once.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { applicationsPath } from "#kube/clusters/entities/contracts.ts";
import type { Application } from "#kube/kinds/application/application.ts";
import { applicationKindBunch } from "#kube/kinds/application/application-store.ts";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { toListColumn } from "#resources/lists/page/value-columns.tsx";

/**
 * Reads isComplete inside an observer of its own, so a cell can swap the ellipsis for its content
 * without the whole list rendering anew.
 */
const OncePodsAreLoaded = observer(
  ({ clusterId, children }: { readonly clusterId: string; readonly children: ReactNode }) =>
    useInject(podStoreInjectionToken, { clusterId }).isComplete ? children : "…",
);

/** The pods of a large cluster come later than its workloads. */
const afterPods = (column: ListColumn<Application>): ListColumn<Application> => ({
  ...column,
  // Only the display waits: column.content is called before the wrapper decides what to show. The
  // spread keeps the rest of the column as it is, so a sorting callback does not wait either.
  content: (application, tab: ClusterTab) => (
    <OncePodsAreLoaded clusterId={tab.clusterId}>
      {column.content(application, tab as never)}
    </OncePodsAreLoaded>
  ),
});

export const applicationBunch = getKindList(applicationKindBunch, {
  id: "applications",
  path: applicationsPath,
  isMadeByCluster: true,
  layout: { isSelectable: false },
  columns: [
    ["Version", 90, (application) => application.getVersion()],
    ["Part Of", 110, (application) => application.getPartOf()],
    ["Managed By", 110, (application) => application.getManagedBy()],
    ["Workloads", 100, (application) => application.getWorkloads().length],
    afterPods(toListColumn(["Pods", 60, (application) => application.getPods().length])),
    afterPods(getStatusColumn((application) => application.getStatus(), { size: 100 })),
  ],
});

export const {
  kind: applicationTableId,
  kind: applicationsTableKind,
  columnInjectionToken: applicationColumnInjectionToken,
} = applicationBunch;
