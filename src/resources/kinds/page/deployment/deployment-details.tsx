/*
 * Lays out the details view of a Deployment: replica counts, strategy and shared workload rows,
 * then its pods, its revisions and its template. Pods and revisions aren't part of the object, so
 * two observer components look them up through functions injected for the cluster of the tab. The
 * results are read with get() during rendering, which lets the sections follow changes.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { deploymentKindBunch } from "#kube/kinds/deployment/deployment.ts";
import { deploymentChildPodsForInjectionToken } from "#kube/kinds/deployment/deployment-child-pods.ts";
import type { ReplicaSet } from "#kube/kinds/replica-set/replica-set.ts";
import {
  getRevision,
  replicaSetsByOwnerIdForInjectionToken,
} from "#kube/kinds/replica-set/replica-sets-by-owner.ts";
import {
  type DetailsProps,
  deploymentPodDetailsListColumnInjectionToken,
} from "#resources/details/items/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemKubeObjectTable,
} from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { PodsTable } from "#resources/details/workloads/page/pods-table.tsx";
import {
  formatUpdateStrategy,
  templateSection,
  workloadRows,
} from "#resources/details/workloads/page/workload-sections.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

/**
 * Splits the props into the object and the tab, since the table needs the tab's fields but gets
 * pods in place of the object.
 */
const Pods = observer(({ object, ...tab }: DetailsProps) => {
  const getPods = useInject(deploymentChildPodsForInjectionToken, { clusterId: tab.clusterId });
  // Pods are looked up by the deployment's name and namespace, unlike revisions, which go by its
  // id. The get() belongs inside the render, where observer can track it.
  const pods = getPods({ name: object.getName(), namespace: object.getNs() ?? "" }).get();

  return (
    <PodsTable
      columnInjectionToken={deploymentPodDetailsListColumnInjectionToken}
      pods={pods}
      {...tab}
    />
  );
});

const revisionColumns: readonly DetailItemColumn<ReplicaSet>[] = [
  { id: "revision", header: "Revision", size: 90, renderValue: getRevision },
  {
    id: "pods",
    header: "Pods",
    size: 70,
    // Ready comes before desired, so 2 ready of 3 desired shows 2/3.
    renderValue: (replicaSet) => `${replicaSet.getReady()}/${replicaSet.getDesired()}`,
  },
];

const Revisions = observer(({ object, ...tab }: DetailsProps) => {
  const getReplicaSets = useInject(replicaSetsByOwnerIdForInjectionToken, {
    clusterId: tab.clusterId,
  });
  // Puts the highest revision first: 1, 3, 2 becomes 3, 2, 1. toSorted works on a copy, so the
  // array from the lookup keeps its order.
  const replicaSets = getReplicaSets({ ownerId: object.getId(), namespace: object.getNs() ?? "" })
    .get()
    .toSorted((one, other) => getRevision(other) - getRevision(one));

  return replicaSets.length === 0 ? (
    <NoItemsDetailItem>No revisions</NoItemsDetailItem>
  ) : (
    <DetailItemKubeObjectTable objects={replicaSets} columns={revisionColumns} {...tab} />
  );
});

/**
 * The Paused row gets Yes or a falsy value, and a minReadySeconds of 0 becomes undefined.
 */
export const deploymentDetailsInjectable = getKindDetails(deploymentKindBunch, {
  firstRows: [
    [
      "Replicas",
      ({ object }) =>
        [
          `${object.getReplicas()} desired`,
          `${object.getUpdatedReplicas()} updated`,
          `${object.getCurrentReplicas()} total`,
          `${object.getCurrentAvailableReplicas()} available`,
          `${object.getUnavailableReplicas()} unavailable`,
        ].join(", "),
    ],
  ],
  rows: [
    [
      "Strategy Type",
      ({ object }) =>
        formatUpdateStrategy(object.getStrategyType(), object.spec.strategy?.rollingUpdate),
    ],
    ["Paused", ({ object }) => object.spec.paused && "Yes"],
    ["Min Ready Seconds", ({ object }) => object.spec.minReadySeconds || undefined],
    ...workloadRows,
  ],
  sections: [
    { title: "Pods", orderNumber: 10, Component: Pods },
    { title: "Deploy Revisions", orderNumber: 20, Component: Revisions },
    templateSection,
  ],
});
