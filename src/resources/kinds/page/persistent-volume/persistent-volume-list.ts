import {
  PersistentVolume,
  persistentVolumeStoreInjectionToken,
} from "#kube/kinds/persistent-volume/persistent-volume.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const persistentVolumeBunch = getKindList({
  id: "persistent-volumes",
  kindClass: PersistentVolume,
  storeInjectionToken: persistentVolumeStoreInjectionToken,
  columns: [
    ["Storage class", 140, (volume) => volume.getStorageClassName()],
    ["Capacity", 90, (volume) => volume.getCapacity()],
    ["Access modes", 140, (volume) => volume.spec.accessModes ?? []],
    ["Reclaim policy", 120, (volume) => volume.spec.persistentVolumeReclaimPolicy],
    ["Claim", 220, (volume) => volume.getClaim()?.name],
    ["Status", 100, (volume) => volume.getStatus()],
  ],
});

export const persistentVolumeTableId = persistentVolumeBunch.kind;
export const persistentVolumeColumnInjectionToken =
  persistentVolumeBunch.contributables.columnInjectionToken;
