/*
 * Builds the details panel of a stateful set from its own rows and from the rows and sections
 * shared with other workloads. The service and the update strategy appear here as plain text.
 */
import { StatefulSet } from "#kube/kinds/stateful-set/stateful-set.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toBadges } from "#resources/details/page/values.tsx";
import {
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";

/**
 * The replica line puts three counts side by side, for example "3 desired, 2 total, 1 ready".
 * Volume claims show the names of the claim templates only, and a set without templates passes
 * undefined on to the badges.
 */
export const statefulSetDetailsInjectable = getKindDetails(StatefulSet, {
  firstRows: [
    [
      "Replicas",
      ({ object }) =>
        [
          `${object.getReplicas()} desired`,
          `${object.getCurrentReplicas()} total`,
          `${object.getCurrentReadyReplicas()} ready`,
        ].join(", "),
    ],
  ],
  rows: [
    ["Service", ({ object }) => object.spec.serviceName],
    ["Update Strategy", ({ object }) => object.spec.updateStrategy?.type],
    [
      "Volume Claims",
      ({ object }) =>
        toBadges(object.spec.volumeClaimTemplates?.map(({ metadata }) => metadata?.name ?? "")),
    ],
    ...workloadRows,
  ],
  sections: [ownedPodsSection, templateSection],
});
