/*
 * Declares the list and the details of ReplicationControllers from one kind bunch. The list
 * spreads the replica counts over three columns, where the details join them into a single row.
 * Rows and sections for workloads are shared with other kinds, so a change to those shows up there
 * too.
 */
import { replicationControllerKindBunch } from "#kube/kinds/replication-controller/replication-controller.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import {
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const replicationControllerBunch = getKindList(replicationControllerKindBunch, {
  columns: [
    ["Desired", 80, (controller) => controller.getDesiredReplicas()],
    ["Current", 80, (controller) => controller.getCurrentReplicas()],
    ["Ready", 80, (controller) => controller.getCurrentReadyReplicas()],
    ["Images", 140, (controller) => controller.getImages()],
  ],
});

/**
 * Gives the general members names of this kind, so they can be imported side by side with those of
 * other kinds.
 */
export const {
  kind: replicationControllerTableId,
  kind: replicationControllersTableKind,
  columnInjectionToken: replicationControllerColumnInjectionToken,
  showTabBunch: showReplicationControllersTabBunch,
  showTabInjectionToken: showReplicationControllersTabInjectionToken,
  navigationTargetKind: replicationControllersNavigationTargetKind,
  navigateToInjectionToken: navigateToReplicationControllersInjectionToken,
} = replicationControllerBunch;

/**
 * For 2 desired, 2 current and 1 ready replicas, the row reads "2 desired, 2 current, 1 ready".
 */
export const replicationControllerDetailsInjectable = getKindDetails(
  replicationControllerKindBunch,
  {
    firstRows: [
      [
        "Replicas",
        ({ object }) =>
          [
            `${object.getDesiredReplicas()} desired`,
            `${object.getCurrentReplicas()} current`,
            `${object.getCurrentReadyReplicas()} ready`,
          ].join(", "),
      ],
    ],
    rows: workloadRows,
    sections: [ownedPodsSection, templateSection],
  },
);
