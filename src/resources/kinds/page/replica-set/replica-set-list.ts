import { ReplicaSet, replicaSetStoreInjectionToken } from "#kube/kinds/replica-set/replica-set.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const replicaSetBunch = getKindList({
  id: "replica-sets",
  kindClass: ReplicaSet,
  storeInjectionToken: replicaSetStoreInjectionToken,
  columns: [
    ["Desired", 80, (set) => set.getDesired()],
    ["Current", 80, (set) => set.getCurrent()],
    ["Ready", 80, (set) => set.getReady()],
    ["Images", 220, (set) => set.getImages()],
  ],
});

export const replicaSetTableId = replicaSetBunch.kind;
export const replicaSetColumnInjectionToken = replicaSetBunch.contributables.columnInjectionToken;
