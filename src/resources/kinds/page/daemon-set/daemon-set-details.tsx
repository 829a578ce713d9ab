/*
 * Fills the details view of a DaemonSet with pod counts, rollout strategy and the shared workload
 * rows, followed by its owned pods and its template. The row callbacks read the object that
 * getKindDetails hands them.
 */
import { DaemonSet } from "#kube/kinds/daemon-set/daemon-set.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import {
  formatUpdateStrategy,
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";

/**
 * A misscheduled count of 0 is turned into undefined, like a missing status, so just a non-zero
 * count gives a value.
 */
export const daemonSetDetailsInjectable = getKindDetails(DaemonSet, {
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
