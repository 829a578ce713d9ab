/*
 * Sets up a pod list with columns for restarts, node and status, built from the pod class and its
 * store.
 */
import { Pod, podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { getPodStatusText } from "#kube/kinds/pod/pod-status-text.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";

export const podBunch = getKindList({
  id: "pods",
  kindClass: Pod,
  storeInjectionToken: podStoreInjectionToken,
  columns: [
    ["Restarts", 90, (pod) => pod.getRestartsCount()],
    ["Node", 140, (pod) => pod.getNodeName()],
    getStatusColumn(getPodStatusText),
  ],
});

/**
 * Columns and filters of others refer to the table by this id, and contribute through the token
 * below.
 */
export const podTableId = podBunch.kind;
export const podColumnInjectionToken = podBunch.contributables.columnInjectionToken;
