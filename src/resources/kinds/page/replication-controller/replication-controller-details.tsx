/*
 * Describes the details of a ReplicationController, with the replica counts joined into one line,
 * such as "2 desired, 2 current, 1 ready", above the rows and sections common to workloads.
 */
import { ReplicationController } from "#kube/kinds/replication-controller/replication-controller.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import {
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";

export const replicationControllerDetailsInjectable = getKindDetails(ReplicationController, {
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
});
