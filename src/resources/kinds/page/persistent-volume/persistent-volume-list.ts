/*
 * Declares the list of persistent volumes and the helper that turns a storage class name into a
 * reference, which the lists of claims use too. Claim and storage class become references, or
 * undefined when the volume has none.
 */
import {
  type PersistentVolume,
  persistentVolumeKindBunch,
} from "#kube/kinds/persistent-volume/persistent-volume.ts";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getQuantityColumn } from "#resources/lists/page/value-columns.tsx";

/**
 * An empty name means no class, and undefined then stands for "no reference".
 */
export const toStorageClass = (name: string) =>
  name ? { apiVersion: "storage.k8s.io/v1", kind: "StorageClass", name } : undefined;

export const persistentVolumeBunch = getKindList(persistentVolumeKindBunch, {
  columns: [
    getStatusColumn((volume: PersistentVolume) => volume.getStatus(), { size: 100 }),
    getReferenceColumn("Claim", 200, (volume: PersistentVolume) => {
      // The fallback covers a volume that nothing has claimed.
      const { name, namespace } = volume.getClaim() ?? {};

      // The namespace must go with the name here: claims called "data" in two namespaces are
      // different objects.
      return name
        ? { apiVersion: "v1", kind: "PersistentVolumeClaim", name, namespace }
        : undefined;
    }),
    getReferenceColumn("Storage Class", 130, (volume: PersistentVolume) =>
      toStorageClass(volume.getStorageClassName()),
    ),
    getQuantityColumn("Capacity", 90, (volume: PersistentVolume) => volume.getCapacity()),
    ["Reclaim Policy", 120, (volume) => volume.spec.persistentVolumeReclaimPolicy],
    ageColumn,
    ["Access Modes", 130, (volume) => volume.spec.accessModes ?? []],
  ],
});

/**
 * Gives the parts of the bunch names that are unique among the lists. Both persistentVolumeTableId
 * and persistentVolumesTableKind come from kind and stay equal.
 */
export const {
  kind: persistentVolumeTableId,
  kind: persistentVolumesTableKind,
  columnInjectionToken: persistentVolumeColumnInjectionToken,
  showTabBunch: showPersistentVolumesTabBunch,
  showTabInjectionToken: showPersistentVolumesTabInjectionToken,
  navigationTargetKind: persistentVolumesNavigationTargetKind,
  navigateToInjectionToken: navigateToPersistentVolumesInjectionToken,
} = persistentVolumeBunch;
