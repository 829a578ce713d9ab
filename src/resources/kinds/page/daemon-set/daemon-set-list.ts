import { DaemonSet, daemonSetStoreInjectionToken } from "#kube/kinds/daemon-set/daemon-set.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const daemonSetBunch = getKindList({
  id: "daemon-sets",
  kindClass: DaemonSet,
  storeInjectionToken: daemonSetStoreInjectionToken,
  columns: [
    ["Desired", 80, (set) => set.getDesiredNumber()],
    ["Current", 80, (set) => set.getCurrentNumber()],
    ["Ready", 80, (set) => set.getReadyNumber()],
    ["Up to date", 100, (set) => set.getUpdatedNumberScheduled()],
    ["Available", 90, (set) => set.getAvailableNumber()],
    ["Node selector", 180, (set) => set.getNodeSelectors()],
    ["Images", 200, (set) => set.getImages()],
  ],
});

export const daemonSetTableId = daemonSetBunch.kind;
export const daemonSetColumnInjectionToken = daemonSetBunch.contributables.columnInjectionToken;
