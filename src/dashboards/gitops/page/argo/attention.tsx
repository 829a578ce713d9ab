import { computed } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import {
  type ArgoNeedsAttentionRow,
  argoNeedsAttentionTableKind,
} from "#dashboards/gitops/contracts.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import { showKubeObjectDetailsPanelInjectionToken } from "#resources/details/contracts.ts";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getPersistableValueInjectableBunch } from "#storage/persisted-state/persistables/contracts.ts";
import { AttentionPanel } from "../attention-panel.tsx";
import { getDashboardTableColumns } from "../dashboard-columns.tsx";
import { argoObjectsInjectable } from "./argo-objects.ts";
import { getLookOf } from "./looks.ts";
import { argoTelemetryName } from "./telemetry.ts";
import { getAttentionRow } from "./trouble.ts";

const getRank = ({ sync, health }: ArgoNeedsAttentionRow) => getLookOf(sync, health).rank;

export const argoNeedsAttentionInjectable = getInjectable({
  id: "argo-needs-attention",
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, { clusterId, tabId }: ClusterTab) => {
    const { items, areLoaded, missing } = await di.inject(argoObjectsInjectable, clusterId);
    const showDetails = await di.inject(showKubeObjectDetailsPanelInjectionToken, tabId);
    const visibleItems = computed(() =>
      items
        .get()
        .map(getAttentionRow)
        .filter(isDefined)
        .toSorted((one, other) => getRank(one) - getRank(other)),
    );

    return {
      areLoaded,
      missing,
      visibleItems,
      isEmpty: computed(() => visibleItems.get().length === 0),
      openItem: ({ selfLink }: ArgoNeedsAttentionRow) => showDetails({ clusterId, selfLink }),
    };
  },
});

export const argoNeedsAttentionBunch = getItemListBunch<ArgoNeedsAttentionRow, ClusterTab>({
  id: argoNeedsAttentionTableKind,
  items: async (di, tab) => (await di.inject(argoNeedsAttentionInjectable, tab)).visibleItems,
  getRowId: ({ id }) => id,
  lifecycle: clusterTabLifecycle,
});

const columns = getDashboardTableColumns((row: ArgoNeedsAttentionRow) => {
  const { Icon, color } = getLookOf(row.sync, row.health);

  return {
    status: getRank(row),
    Icon,
    iconColor: color,
    kind: row.kind,
    name: row.name,
    namespace: row.namespace,
    messageText: row.message,
    ageTimestamp: row.timestamp,
  };
});

export const argoNeedsAttentionColumns = getInjectable({
  id: "argo-needs-attention-columns",
  injectionToken: argoNeedsAttentionBunch.contributables.columnsInjectionToken,
  instantiate: () => [
    columns.status(),
    columns.kind(115),
    columns.name(130),
    columns.namespace(100),
    getStatusColumn(({ sync }: ArgoNeedsAttentionRow) => sync, {
      id: "sync",
      header: "Sync",
      size: 95,
      orderNumber: 40,
    }),
    getStatusColumn(({ health }: ArgoNeedsAttentionRow) => health, {
      id: "health",
      header: "Health",
      size: 95,
      orderNumber: 45,
    }),
    columns.message(),
    columns.age(),
  ],
});

/** The height of the table, where the user has chosen one. */
export const argoNeedsAttentionHeightBunch = getPersistableValueInjectableBunch<
  number | undefined,
  [clusterId: string]
>()({
  id: "needs-attention-height",
  defaultValue: { instantiate: () => async () => undefined },
});

export const ArgoNeedsAttention = observer((tab: ClusterTab) => (
  <AttentionPanel
    {...tab}
    model={useInject(argoNeedsAttentionInjectable, tab)}
    tableId={argoNeedsAttentionTableKind}
    heightPersistable={argoNeedsAttentionHeightBunch.persistable}
    emptyText="Nothing needs attention."
    telemetryName={argoTelemetryName}
  />
));
