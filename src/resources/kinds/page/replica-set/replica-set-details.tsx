/*
 * Describes the details of a ReplicaSet: a summary such as "3 desired, 3 current, 2 ready", then
 * the rows and sections it shares with other workloads.
 */
import { ReplicaSet } from "#kube/kinds/replica-set/replica-set.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import {
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";

export const replicaSetDetailsInjectable = getKindDetails(ReplicaSet, {
  firstRows: [
    [
      "Replicas",
      ({ object }) =>
        `${object.getDesired()} desired, ${object.getCurrent()} current, ${object.getReady()} ready`,
    ],
  ],
  rows: workloadRows,
  sections: [ownedPodsSection, templateSection],
});
