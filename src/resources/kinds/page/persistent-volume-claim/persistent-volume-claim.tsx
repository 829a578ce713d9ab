/*
 * Holds the list and the details of persistent volume claims, both built from one kind bunch. The
 * list points to the storage class and the volume by reference, and the details link to the same
 * two objects. A claim doesn't record which pods use it, so the details find them by searching the
 * pods of its namespace.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  type PersistentVolumeClaim,
  persistedVolumeClaimKindBunch,
} from "#kube/kinds/persistent-volume-claim/persistent-volume-claim.ts";
import { podUsesClaim } from "#kube/kinds/pod/pod.ts";
import { podsInNamespaceForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toConditions, toLink } from "#resources/details/page/values.tsx";
import { PodsTable } from "#resources/details/workloads/page/pods-table.tsx";
import { toStorageClass } from "#resources/kinds/page/persistent-volume/persistent-volume-list.ts";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { getStatusColumn, StatusText } from "#resources/lists/page/status-text.tsx";
import { getQuantityColumn } from "#resources/lists/page/value-columns.tsx";

/**
 * References are given as API version, kind and name. An unbound claim has no volumeName and
 * returns undefined, so no reference to a nameless volume is made.
 */
export const persistentVolumeClaimBunch = getKindList(persistedVolumeClaimKindBunch, {
  columns: [
    getStatusColumn((claim: PersistentVolumeClaim) => claim.getStatus(), { size: 100 }),
    getReferenceColumn("Storage Class", 140, (claim: PersistentVolumeClaim) =>
      toStorageClass(claim.getStorageClassName()),
    ),
    getQuantityColumn("Size", 80, (claim: PersistentVolumeClaim) => claim.getStorage()),
    ["Access Modes", 130, (claim) => claim.spec.accessModes ?? []],
    ageColumn,
    getReferenceColumn("Volume", 160, ({ spec: { volumeName } }: PersistentVolumeClaim) =>
      volumeName ? { apiVersion: "v1", kind: "PersistentVolume", name: volumeName } : undefined,
    ),
  ],
});

/**
 * The kind serves as both table id and table kind, which is why it is taken twice.
 */
export const {
  kind: persistentVolumeClaimTableId,
  kind: persistentVolumeClaimsTableKind,
  columnInjectionToken: persistentVolumeClaimColumnInjectionToken,
  showTabBunch: showPersistentVolumeClaimsTabBunch,
  showTabInjectionToken: showPersistentVolumeClaimsTabInjectionToken,
  navigationTargetKind: persistentVolumeClaimsNavigationTargetKind,
  navigateToInjectionToken: navigateToPersistentVolumeClaimsInjectionToken,
} = persistentVolumeClaimBunch;

/**
 * Lists the pods that use the claim, with the remaining props passed on to the table.
 */
const Pods = observer(({ object, ...tab }: DetailsProps) => {
  // Searching one namespace is enough, because a pod can only mount claims from its own namespace.
  const getPods = useInject(podsInNamespaceForInjectionToken, { clusterId: tab.clusterId });
  const pods = getPods({ namespace: object.getNs() ?? "" }).get();

  // podUsesClaim(object) returns the test that is applied to each pod. The filter runs again on
  // each render, so a pod that appears in the namespace is picked up.
  return <PodsTable pods={pods.filter(podUsesClaim(object))} {...tab} />;
});

/**
 * Storage prefers the capacity in the status, which is what the claim really got: a claim that
 * asks for 5Gi and is bound to a 10Gi volume shows 10Gi. Before binding it falls back to
 * getStorage(). The link rows pass tab along with the target. Data Source is left undefined when
 * the claim was not made from another object, and otherwise reads like "VolumeSnapshot nightly".
 */
export const persistentVolumeClaimDetailsInjectable = getKindDetails(
  persistedVolumeClaimKindBunch,
  {
    firstRows: [
      ["Status", ({ object }) => <StatusText status={object.getStatus()} />],
      ["Storage", ({ object }) => object.status?.capacity?.storage ?? object.getStorage()],
    ],
    rows: [
      [
        "Volume",
        ({ object, ...tab }) => toLink("v1", "PersistentVolume", object.spec.volumeName, tab),
      ],
      [
        "Storage Class",
        ({ object, ...tab }) =>
          toLink("storage.k8s.io/v1", "StorageClass", object.getStorageClassName(), tab),
      ],
      ["Access Modes", ({ object }) => object.spec.accessModes],
      ["Volume Mode", ({ object }) => object.spec.volumeMode],
      [
        "Data Source",
        ({ object: { spec } }) =>
          spec.dataSource && `${spec.dataSource.kind} ${spec.dataSource.name}`,
      ],
      ["Conditions", ({ object }) => toConditions(object.status?.conditions)],
    ],
    sections: [{ title: "Used By", orderNumber: 10, Component: Pods }],
  },
);
