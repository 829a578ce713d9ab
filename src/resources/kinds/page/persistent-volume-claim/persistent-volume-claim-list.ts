/*
 * Declares the list of persistent volume claims from its table kind, class and store. Storage
 * class and volume are reference columns: their functions return the API version, kind and name of
 * the target, or undefined when there is none.
 */
import {
  PersistentVolumeClaim,
  persistentVolumeClaimStoreInjectionToken,
} from "#kube/kinds/persistent-volume-claim/persistent-volume-claim.ts";
import { toStorageClass } from "#resources/kinds/page/persistent-volume/persistent-volume-list.ts";
import { persistentVolumeClaimsTableKind } from "#resources/kinds/table-kinds.ts";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getQuantityColumn } from "#resources/lists/page/value-columns.tsx";

/**
 * A claim that is not bound yet has no volumeName, so its Volume cell gets no reference. The
 * volume reference carries no namespace, since persistent volumes belong to the whole cluster.
 * Access modes fall back to an empty array when the spec has none.
 */
export const persistentVolumeClaimBunch = getKindList({
  id: persistentVolumeClaimsTableKind,
  kindClass: PersistentVolumeClaim,
  storeInjectionToken: persistentVolumeClaimStoreInjectionToken,
  columns: [
    getStatusColumn((claim: PersistentVolumeClaim) => claim.getStatus(), { size: 100 }),
    getReferenceColumn("Storage Class", 140, (claim: PersistentVolumeClaim) =>
      toStorageClass(claim.getStorageClassName()),
    ),
    getQuantityColumn("Size", 80, (claim: PersistentVolumeClaim) => claim.getStorage()),
    ["Access Modes", 130, (claim) => claim.spec.accessModes ?? []],
    ageColumn,
    getReferenceColumn("Volume", 220, ({ spec: { volumeName } }: PersistentVolumeClaim) =>
      volumeName ? { apiVersion: "v1", kind: "PersistentVolume", name: volumeName } : undefined,
    ),
  ],
});

/**
 * The table's id is its kind, not a separate value.
 */
export const persistentVolumeClaimTableId = persistentVolumeClaimBunch.kind;
/**
 * The token for further columns is found under contributables here, not on the bunch itself.
 */
export const persistentVolumeClaimColumnInjectionToken =
  persistentVolumeClaimBunch.contributables.columnInjectionToken;
