/*
 * Defines the DaemonSet list, with the widths and value getters of its columns, plus the table id
 * and column token by which other code can refer to it. Both are read from the one bunch that
 * getKindList returns.
 */
import { DaemonSet, daemonSetStoreInjectionToken } from "#kube/kinds/daemon-set/daemon-set.ts";
import { daemonSetsTableKind } from "#resources/kinds/table-kinds.ts";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const daemonSetBunch = getKindList({
  id: daemonSetsTableKind,
  kindClass: DaemonSet,
  storeInjectionToken: daemonSetStoreInjectionToken,
  hasWarnings: true,
  columns: [
    ["Desired", 80, (set) => set.getDesiredNumber()],
    ["Current", 80, (set) => set.getCurrentNumber()],
    ["Ready", 70, (set) => set.getReadyNumber()],
    ["Up to Date", 100, (set) => set.getUpdatedNumberScheduled()],
    ["Available", 90, (set) => set.getAvailableNumber()],
    ageColumn,
    ["Node Selector", 160, (set) => set.getNodeSelectors()],
    ["Images", 180, (set) => set.getImages()],
  ],
});

/**
 * Taken from the bunch instead of written out again, so it can't drift from the list's own kind.
 */
export const daemonSetTableId = daemonSetBunch.kind;
export const daemonSetColumnInjectionToken = daemonSetBunch.contributables.columnInjectionToken;
