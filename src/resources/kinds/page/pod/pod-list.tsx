import { type Pod, podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { getValueColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const podList = getKindList<Pod>({
  id: "pods",
  resource: "/api/pods",
  storeInjectionToken: podStoreInjectionToken,
  columns: [
    getValueColumn({
      id: "restarts",
      header: "Restarts",
      size: 90,
      getValue: (pod) => pod.getRestartsCount(),
    }),
    getValueColumn({
      id: "node",
      header: "Node",
      size: 140,
      getValue: (pod) => pod.spec.nodeName,
    }),
    getValueColumn({
      id: "status",
      header: "Status",
      size: 120,
      getValue: (pod) => pod.getStatusMessage(),
    }),
  ],
});
