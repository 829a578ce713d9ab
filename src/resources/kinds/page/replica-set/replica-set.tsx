/*
 * Declares the list and the details of ReplicaSets from one kind bunch. Both read the replica
 * counts through the same methods of the object, so they agree on desired, current and ready.
 */
import { replicaSetKindBunch } from "#kube/kinds/replica-set/replica-set.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import {
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";
import { ageColumn, ownersColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * Columns are given as header, size and getter, next to ready-made ones for owners and age.
 */
export const replicaSetBunch = getKindList(replicaSetKindBunch, {
  hasWarnings: true,
  columns: [
    ["Desired", 80, (set) => set.getDesired()],
    ["Current", 80, (set) => set.getCurrentReplicas()],
    ["Ready", 70, (set) => set.getReady()],
    ownersColumn,
    ageColumn,
    ["Images", 140, (set) => set.getImages()],
  ],
});

/**
 * Two names are given to the one kind, as the id of the table and as its kind.
 */
export const {
  kind: replicaSetTableId,
  kind: replicaSetsTableKind,
  columnInjectionToken: replicaSetColumnInjectionToken,
  showTabBunch: showReplicaSetsTabBunch,
  showTabInjectionToken: showReplicaSetsTabInjectionToken,
  navigationTargetKind: replicaSetsNavigationTargetKind,
  navigateToInjectionToken: navigateToReplicaSetsInjectionToken,
} = replicaSetBunch;

/**
 * Pods come before the template in the list of sections.
 */
export const replicaSetDetailsInjectable = getKindDetails(replicaSetKindBunch, {
  firstRows: [
    [
      "Replicas",
      ({ object }) =>
        `${object.getDesired()} desired, ${object.getCurrentReplicas()} current, ${object.getReady()} ready`,
    ],
  ],
  rows: workloadRows,
  sections: [ownedPodsSection, templateSection],
});
