import {
  PersistentVolumeClaim,
  persistentVolumeClaimStoreInjectionToken,
} from "#kube/kinds/persistent-volume-claim/persistent-volume-claim.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const persistentVolumeClaimBunch = getKindList({
  id: "persistent-volume-claims",
  kindClass: PersistentVolumeClaim,
  storeInjectionToken: persistentVolumeClaimStoreInjectionToken,
  columns: [
    ["Storage class", 140, (claim) => claim.getStorageClassName()],
    ["Size", 80, (claim) => claim.getStorage()],
    ["Volume", 220, (claim) => claim.spec.volumeName],
    ["Access modes", 140, (claim) => claim.spec.accessModes ?? []],
    ["Status", 100, (claim) => claim.getStatus()],
  ],
});

export const persistentVolumeClaimTableId = persistentVolumeClaimBunch.kind;
export const persistentVolumeClaimColumnInjectionToken =
  persistentVolumeClaimBunch.contributables.columnInjectionToken;
