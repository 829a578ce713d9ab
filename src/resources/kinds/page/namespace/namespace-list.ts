import { Namespace, namespaceStoreInjectionToken } from "#kube/kinds/namespace/namespace.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const namespaceBunch = getKindList({
  id: "namespaces",
  kindClass: Namespace,
  storeInjectionToken: namespaceStoreInjectionToken,
  columns: [
    ["Labels", 360, (namespace) => namespace.getLabels()],
    ["Status", 100, (namespace) => namespace.getStatus()],
  ],
});

export const namespaceTableId = namespaceBunch.kind;
export const namespaceColumnInjectionToken = namespaceBunch.contributables.columnInjectionToken;
