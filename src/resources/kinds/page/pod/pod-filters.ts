/*
 * Makes value filters for columns of the pod list. Each filter pairs a column id with a function
 * that reads the raw value from a pod, and all share one source of possible pods. That source
 * follows the pod store of a cluster.
 */
import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { type Pod, podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { getPodStatusText } from "#kube/kinds/pod/pod-status-text.ts";
import { kubeObjectStoreLifecycle } from "#kube/stores/contracts.ts";
import { getValueFilteringColumnBunch } from "#resources/lists/value-filters/page/value-filtering-column.tsx";
import { podTableId } from "./pod-list.tsx";

export const allPossiblePodsInjectable = getInjectable({
  id: "all-possible-pods",
  lifecycle: kubeObjectStoreLifecycle,
  // Asynchronous because the store has to be awaited first.
  instantiate: async (di, { clusterId }) => {
    const store = await di.inject(podStoreInjectionToken, { clusterId });

    // Computed, so that the pods on offer follow the store as it changes.
    return computed(() => store.contextItems);
  },
});

/**
 * The column id has to match that of the column in the pod list, as "qos" does.
 */
const getFilter = (columnId: string, getRawValue: (pod: Pod) => unknown) =>
  getValueFilteringColumnBunch({
    tableId: podTableId,
    columnId,
    getRawValue,
    allPossibleItemsInjectable: allPossiblePodsInjectable,
    lifecycle: kubeObjectStoreLifecycle,
  });

export const podListNameFilterBunch = getFilter("name", (pod) => pod.getName());
/**
 * Pods not yet scheduled share the value "-", so they can be filtered for too.
 */
export const podListNodeNameFilterBunch = getFilter("node", (pod) => pod.getNodeName() ?? "-");
/**
 * Two owners of the same kind count once: two ReplicaSets give just ["ReplicaSet"].
 */
export const podsListOwnersFilterBunch = getFilter("owners", (pod) => [
  ...new Set(pod.getOwnerRefs().map(({ kind }) => kind)),
]);
export const podListQosFilterBunch = getFilter("qos", (pod) => pod.getQosClass());
export const podListStatusFilterBunch = getFilter("status", getPodStatusText);
