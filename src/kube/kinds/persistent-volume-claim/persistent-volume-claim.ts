/*
 * Models a claim for storage and declares what others inject for it: an API, a store, the list of
 * claims and a type test. The getters read the raw object on each call and give a placeholder
 * where a field is absent.
 */
import type {
  PersistentVolumeClaimSpec,
  PersistentVolumeClaimStatus,
} from "kubernetes-types/core/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class PersistentVolumeClaim extends KubeObject<
  PersistentVolumeClaimSpec,
  PersistentVolumeClaimStatus
> {
  static readonly kind = "PersistentVolumeClaim";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/persistentvolumeclaims";

  /** What it has, else what it asks for. */
  getStorage(): string {
    // A claim that asks for "5Gi" and was given "8Gi" reads "8Gi".
    return this.status?.capacity?.storage ?? this.spec.resources?.requests?.storage ?? "-";
  }

  /** "Bound", or "Terminating" */
  getStatus(): string {
    return this.getDeletionStart() ? "Terminating" : (this.status?.phase ?? "-");
  }

  getStorageClassName(): string {
    // An absent class and an explicitly empty one both give "", so callers can't tell them apart
    // here.
    return this.spec.storageClassName ?? "";
  }
}

export const persistedVolumeClaimKindBunch = declareNamespacedKind(PersistentVolumeClaim);
export const persistentVolumeClaimApiInjectionToken =
  persistedVolumeClaimKindBunch.apiInjectionToken;
export const persistentVolumeClaimStoreInjectionToken =
  persistedVolumeClaimKindBunch.storeInjectionToken;
export const persistentVolumeClaimsInjectionToken =
  persistedVolumeClaimKindBunch.consumables.resourcesInjectionToken;
export const isPersistentVolumeClaim = persistedVolumeClaimKindBunch.isOfKind;
