/*
 * Sets up the list of ReplicaSets, with their replica counts, owners, age and images, and with
 * warnings turned on.
 */
import { ReplicaSet, replicaSetStoreInjectionToken } from "#kube/kinds/replica-set/replica-set.ts";
import { replicaSetsTableKind } from "#resources/kinds/table-kinds.ts";
import { ageColumn, ownersColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * Owners and age are ready-made columns, placed here between the counts and the images.
 */
export const replicaSetBunch = getKindList({
  id: replicaSetsTableKind,
  kindClass: ReplicaSet,
  storeInjectionToken: replicaSetStoreInjectionToken,
  hasWarnings: true,
  columns: [
    ["Desired", 80, (set) => set.getDesired()],
    ["Current", 80, (set) => set.getCurrent()],
    ["Ready", 70, (set) => set.getReady()],
    ownersColumn,
    ageColumn,
    ["Images", 220, (set) => set.getImages()],
  ],
});

/**
 * Lets others name this table, and add columns to it through the token below.
 */
export const replicaSetTableId = replicaSetBunch.kind;
export const replicaSetColumnInjectionToken = replicaSetBunch.contributables.columnInjectionToken;
