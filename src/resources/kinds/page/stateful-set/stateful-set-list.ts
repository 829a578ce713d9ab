import {
  StatefulSet,
  statefulSetStoreInjectionToken,
} from "#kube/kinds/stateful-set/stateful-set.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const statefulSetBunch = getKindList({
  id: "stateful-sets",
  kindClass: StatefulSet,
  storeInjectionToken: statefulSetStoreInjectionToken,
  columns: [
    ["Pods", 80, (set) => `${set.getCurrentReadyReplicas()}/${set.getReplicas()}`],
    ["Images", 240, (set) => set.getImages()],
  ],
});

export const statefulSetTableId = statefulSetBunch.kind;
export const statefulSetColumnInjectionToken = statefulSetBunch.contributables.columnInjectionToken;
