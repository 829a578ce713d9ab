import {
  PersistentVolume,
  persistentVolumeStoreInjectionToken,
} from "#kube/kinds/persistent-volume/persistent-volume.ts";
import { persistentVolumesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";

export const toStorageClass = (name: string) =>
  name ? { apiVersion: "storage.k8s.io/v1", kind: "StorageClass", name } : undefined;

export const persistentVolumeBunch = getKindList({
  id: persistentVolumesTableKind,
  kindClass: PersistentVolume,
  storeInjectionToken: persistentVolumeStoreInjectionToken,
  columns: [
    getReferenceColumn("Storage Class", 140, (volume: PersistentVolume) =>
      toStorageClass(volume.getStorageClassName()),
    ),
    ["Capacity", 90, (volume) => volume.getCapacity()],
    ["Access Modes", 130, (volume) => volume.spec.accessModes ?? []],
    ["Reclaim Policy", 120, (volume) => volume.spec.persistentVolumeReclaimPolicy],
    getReferenceColumn("Claim", 200, (volume: PersistentVolume) => {
      const { name, namespace } = volume.getClaim() ?? {};

      return name
        ? { apiVersion: "v1", kind: "PersistentVolumeClaim", name, namespace }
        : undefined;
    }),
    getStatusColumn((volume: PersistentVolume) => volume.getStatus()),
  ],
});

export const persistentVolumeTableId = persistentVolumeBunch.kind;
export const persistentVolumeColumnInjectionToken =
  persistentVolumeBunch.contributables.columnInjectionToken;
