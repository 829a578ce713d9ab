/*
 * Builds both the list and the details view of DaemonSets from one kind bunch. getKindList returns
 * the tokens for the table, its tab and navigation to it, which are exported here under DaemonSet
 * names, while getKindDetails takes rows and sections that read the opened object.
 */
import { daemonSetKindBunch } from "#kube/kinds/daemon-set/daemon-set.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import {
  formatUpdateStrategy,
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const daemonSetBunch = getKindList(daemonSetKindBunch, {
  hasWarnings: true,
  columns: [
    ["Desired", 80, (set) => set.getDesiredNumber()],
    ["Current", 80, (set) => set.getCurrentNumber()],
    ["Ready", 70, (set) => set.getReadyNumber()],
    ["Up to Date", 100, (set) => set.getUpdatedNumberScheduled()],
    ["Available", 90, (set) => set.getAvailableNumber()],
    ageColumn,
    ["Node Selector", 120, (set) => set.getNodeSelectors()],
    ["Images", 140, (set) => set.getImages()],
  ],
});

/**
 * The kind is taken out twice, so the table id and the table kind are the same value under two
 * names.
 */
export const {
  kind: daemonSetTableId,
  kind: daemonSetsTableKind,
  columnInjectionToken: daemonSetColumnInjectionToken,
  showTabBunch: showDaemonSetsTabBunch,
  showTabInjectionToken: showDaemonSetsTabInjectionToken,
  navigationTargetKind: daemonSetsNavigationTargetKind,
  navigateToInjectionToken: navigateToDaemonSetsInjectionToken,
} = daemonSetBunch;

/**
 * The strategy row copes with a spec that has no updateStrategy by passing undefined twice.
 * numberMisscheduled goes through || so that 0 counts as no value, while 2 is passed on as 2.
 */
export const daemonSetDetailsInjectable = getKindDetails(daemonSetKindBunch, {
  firstRows: [
    [
      "Pods",
      ({ object }) =>
        [
          `${object.getDesiredNumber()} desired`,
          `${object.getCurrentNumber()} current`,
          `${object.getReadyNumber()} ready`,
          `${object.getUpdatedNumberScheduled()} up to date`,
          `${object.getAvailableNumber()} available`,
        ].join(", "),
    ],
  ],
  rows: [
    [
      "Strategy Type",
      ({ object: { spec } }) =>
        formatUpdateStrategy(spec.updateStrategy?.type, spec.updateStrategy?.rollingUpdate),
    ],
    ["Misscheduled", ({ object }) => object.status?.numberMisscheduled || undefined],
    ...workloadRows,
  ],
  sections: [ownedPodsSection, templateSection],
});
