/*
 * Defines the list and the details panel of stateful sets from one kind bunch. The panel puts
 * replica counts first, adds rows particular to stateful sets, and then appends the rows and
 * sections shared by workloads.
 */
import { statefulSetKindBunch } from "#kube/kinds/stateful-set/stateful-set.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines, toLink } from "#resources/details/page/values.tsx";
import {
  formatUpdateStrategy,
  ownedPodsSection,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * In the pods column the ready count comes first, so a set with two of three replicas ready reads
 * "2/3".
 */
export const statefulSetBunch = getKindList(statefulSetKindBunch, {
  hasWarnings: true,
  columns: [
    ["Pods", 80, (set) => `${set.getCurrentReadyReplicas()}/${set.getReplicas()}`],
    ["Replicas", 90, (set) => set.getDesiredReplicas()],
    ["Images", 140, (set) => set.getImages()],
  ],
});

/**
 * Taking the kind twice gives the table id and the table kind the same value.
 */
export const {
  kind: statefulSetTableId,
  kind: statefulSetsTableKind,
  columnInjectionToken: statefulSetColumnInjectionToken,
  showTabBunch: showStatefulSetsTabBunch,
  showTabInjectionToken: showStatefulSetsTabInjectionToken,
  navigationTargetKind: statefulSetsNavigationTargetKind,
  navigateToInjectionToken: navigateToStatefulSetsInjectionToken,
} = statefulSetBunch;

/**
 * The service link uses the set's own namespace, because the spec holds just a name. Each volume
 * claim becomes one line of name, size, storage class and access modes, such as "data: 10Gi fast
 * ReadWriteOnce". Parts that are missing are filtered out before joining, so a claim without a
 * storage class reads "data: 10Gi ReadWriteOnce" with no double space.
 */
export const statefulSetDetailsInjectable = getKindDetails(statefulSetKindBunch, {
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
    [
      "Service",
      ({ object, ...tab }) => toLink("v1", "Service", object.spec.serviceName, tab, object.getNs()),
    ],
    [
      "Update Strategy",
      ({ object: { spec } }) =>
        formatUpdateStrategy(spec.updateStrategy?.type, spec.updateStrategy?.rollingUpdate),
    ],
    [
      "Volume Claims",
      ({ object }) =>
        toLines(
          object.spec.volumeClaimTemplates?.map(({ metadata, spec }) =>
            [
              `${metadata?.name}:`,
              spec?.resources?.requests?.storage,
              spec?.storageClassName,
              spec?.accessModes?.join(", "),
            ]
              .filter(Boolean)
              .join(" "),
          ),
        ),
    ],
    ...workloadRows,
  ],
  sections: [ownedPodsSection, templateSection],
});
