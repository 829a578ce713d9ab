/*
 * Defines the stateful set list from its class, store and table kind, with warnings turned on, and
 * exports its table id and column token.
 */
import {
  StatefulSet,
  statefulSetStoreInjectionToken,
} from "#kube/kinds/stateful-set/stateful-set.ts";
import { statefulSetsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * The pods column sets ready against wanted replicas, so "2/3" means one is not ready yet.
 */
export const statefulSetBunch = getKindList({
  id: statefulSetsTableKind,
  kindClass: StatefulSet,
  storeInjectionToken: statefulSetStoreInjectionToken,
  hasWarnings: true,
  columns: [
    ["Pods", 80, (set) => `${set.getCurrentReadyReplicas()}/${set.getReplicas()}`],
    ["Replicas", 90, (set) => set.getDesiredReplicas()],
    ["Images", 240, (set) => set.getImages()],
  ],
});

export const statefulSetTableId = statefulSetBunch.kind;
/**
 * Lets other modules refer to the column token without reaching into the bunch.
 */
export const statefulSetColumnInjectionToken = statefulSetBunch.contributables.columnInjectionToken;
