/*
 * Defines the StorageClass kind, which belongs to the cluster, with its settings at the top level
 * of the object. The imported type is renamed because the class here bears the same name.
 */
import type { StorageClass as Document } from "kubernetes-types/storage/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class StorageClass extends KubeObject {
  static readonly kind = "StorageClass";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/storage.k8s.io/v1/storageclasses";
  declare readonly provisioner?: string;
  declare readonly reclaimPolicy?: string;
  declare readonly volumeBindingMode?: string;
  declare readonly allowVolumeExpansion?: boolean;
  declare readonly parameters?: Document["parameters"];
  declare readonly mountOptions?: Document["mountOptions"];
  declare readonly allowedTopologies?: Document["allowedTopologies"];

  /**
   * Either annotation is enough, the current one or the older beta one. Annotation values are
   * strings, so only the exact text "true" counts.
   */
  isDefault(): boolean {
    const { annotations = {} } = this.metadata;

    return (
      annotations["storageclass.kubernetes.io/is-default-class"] === "true" ||
      annotations["storageclass.beta.kubernetes.io/is-default-class"] === "true"
    );
  }

  /**
   * The dash is for display and no policy of Kubernetes, so read the field itself to compare or
   * send it.
   */
  getReclaimPolicy(): string {
    return this.reclaimPolicy ?? "-";
  }

  getVolumeBindingMode(): string {
    return this.volumeBindingMode ?? "-";
  }
}

export const storageClassKindBunch = declareClusterKind(StorageClass);
export const storageClassApiInjectionToken = storageClassKindBunch.apiInjectionToken;
export const storageClassStoreInjectionToken = storageClassKindBunch.storeInjectionToken;
