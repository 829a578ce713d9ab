/*
 * Builds the dashboard's panel of Argo objects that need attention. The followed objects of a
 * cluster are turned into rows by `getAttentionRow`, those without a row are dropped, and the rest
 * are sorted by rank. Rank, icon and colour all come from `getLookOf` for the pair of sync and
 * health, so order and look can't drift apart.
 */
import { computed } from "mobx";
import { isDefined } from "#core/utilities/values/defined.ts";
import {
  type ArgoNeedsAttentionRow,
  argoNeedsAttentionTableKind,
} from "#dashboards/gitops/contracts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getAttentionBunch } from "../attention.ts";
import { AttentionPanel } from "../attention-panel.tsx";
import { getDashboardTableColumns } from "../dashboard-columns.tsx";
import { argoObjectsInjectable } from "./argo-objects.ts";
import { getLookOf } from "./looks.ts";
import { argoTelemetryName } from "./telemetry.ts";
import { getAttentionRow } from "./trouble.ts";

const getRank = ({ sync, health }: ArgoNeedsAttentionRow) => getLookOf(sync, health).rank;

/**
 * The status column gets the rank as its value, so it follows the same order as the rows' initial
 * sorting.
 */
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

export const argoNeedsAttention = getAttentionBunch(
  argoNeedsAttentionTableKind,
  async (di, clusterId) => {
    // `items` is an observable, so waiting happens once, and later changes come in through the
    // computed values below.
    const { items, areLoaded, missing } = await di.inject(argoObjectsInjectable, clusterId);
    // Lower ranks come first. The sort is stable, so rows of equal rank keep the order in which
    // the objects came.
    const visibleItems = computed(() =>
      items
        .get()
        .map(getAttentionRow)
        .filter(isDefined)
        .toSorted((one, other) => getRank(one) - getRank(other)),
    );

    // `isEmpty` looks at the rows after filtering, so it is true also when there are objects but
    // none has a row. It says nothing about loading; `areLoaded` is passed on beside it for that.
    return {
      areLoaded,
      missing,
      visibleItems,
      isEmpty: computed(() => visibleItems.get().length === 0),
    };
  },
  [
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
);

export const ArgoNeedsAttention = (tab: ClusterTab) => (
  <AttentionPanel
    {...tab}
    attention={argoNeedsAttention}
    emptyText="Nothing needs attention."
    telemetryName={argoTelemetryName}
  />
);
