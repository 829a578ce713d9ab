import { Pod, podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const podBunch = getKindList({
  id: "pods",
  kindClass: Pod,
  storeInjectionToken: podStoreInjectionToken,
  columns: [
    ["Restarts", 90, (pod) => pod.getRestartsCount()],
    ["Node", 140, (pod) => pod.getNodeName()],
    ["Status", 120, (pod) => pod.getStatusMessage()],
  ],
});

export const podTableId = podBunch.kind;
export const podColumnInjectionToken = podBunch.contributables.columnInjectionToken;
