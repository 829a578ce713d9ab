/*
 * Models a volume, which belongs to no namespace and so is declared with the helper for
 * cluster-wide kinds. Its getters read spec and status on each call, and the tokens for its API,
 * store and list come from one declaration.
 */
import type {
  ObjectReference,
  PersistentVolumeSpec,
  PersistentVolumeStatus,
} from "kubernetes-types/core/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class PersistentVolume extends KubeObject<PersistentVolumeSpec, PersistentVolumeStatus> {
  static readonly kind = "PersistentVolume";
  static readonly namespaced = false;
  static readonly apiBase = "/api/v1/persistentvolumes";

  /** "8Gi" */
  getCapacity(): string {
    return this.spec.capacity?.storage ?? "-";
  }

  /** "Bound", or "Terminating" */
  getStatus(): string {
    // Deletion wins over the phase: a volume that is still "Bound" reads "Terminating" once its
    // deletion has started.
    return this.getDeletionStart() ? "Terminating" : (this.status?.phase ?? "-");
  }

  /** What it is bound to. */
  getClaim(): ObjectReference | undefined {
    // The reference can outlast the claim, as with a released volume.
    return this.spec.claimRef;
  }

  getStorageClassName(): string {
    return this.spec.storageClassName ?? "";
  }
}

export const persistentVolumeKindBunch = declareClusterKind(PersistentVolume);
export const persistentVolumeApiInjectionToken = persistentVolumeKindBunch.apiInjectionToken;
export const persistentVolumeStoreInjectionToken = persistentVolumeKindBunch.storeInjectionToken;
export const persistentVolumesInjectionToken =
  persistentVolumeKindBunch.consumables.resourcesInjectionToken;
