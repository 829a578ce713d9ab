import type { LocalObjectReference, ObjectReference } from "kubernetes-types/core/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class ServiceAccount extends KubeObject {
  static readonly kind = "ServiceAccount";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/serviceaccounts";
  declare readonly secrets?: readonly ObjectReference[];
  declare readonly imagePullSecrets?: readonly LocalObjectReference[];

  getSecrets(): readonly ObjectReference[] {
    return this.secrets ?? [];
  }

  getImagePullSecrets(): readonly LocalObjectReference[] {
    return this.imagePullSecrets ?? [];
  }
}

export const serviceAccounts = declareNamespacedKind(ServiceAccount);
export const serviceAccountApiInjectionToken = serviceAccounts.apiInjectionToken;
export const serviceAccountStoreInjectionToken = serviceAccounts.storeInjectionToken;
export const isServiceAccount = serviceAccounts.isOfKind;
