import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  type ArgoActivityEventRow,
  argoRecentActivityTableKind,
} from "#dashboards/gitops/contracts.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import { ActivityPanel, createActivityModel } from "../activity-panel.tsx";
import { eventColumns } from "../event-columns.tsx";
import { argoTelemetryName } from "./telemetry.ts";

export const argoRecentActivityInjectable = getInjectable({
  id: "argo-recent-activity",
  lifecycle: clusterTabLifecycle,
  instantiate: (di, tab: ClusterTab) =>
    createActivityModel(di, tab, (apiVersion) => apiVersion.startsWith("argoproj.io/")),
});

export const argoRecentActivityBunch = getItemListBunch<ArgoActivityEventRow, ClusterTab>({
  id: argoRecentActivityTableKind,
  items: async (di, tab) => (await di.inject(argoRecentActivityInjectable, tab)).events,
  getRowId: ({ selfLink }) => selfLink,
  lifecycle: clusterTabLifecycle,
});

export const argoRecentActivityColumns = getInjectable({
  id: "argo-recent-activity-columns",
  injectionToken: argoRecentActivityBunch.contributables.columnsInjectionToken,
  instantiate: () => eventColumns,
});

export const ArgoRecentActivity = observer((tab: ClusterTab) => (
  <ActivityPanel
    {...tab}
    model={useInject(argoRecentActivityInjectable, tab)}
    tableId={argoRecentActivityTableKind}
    emptyText="No recent Argo CD events."
    emptyFilterText="No events match the current filter."
    telemetryName={argoTelemetryName}
  />
));
