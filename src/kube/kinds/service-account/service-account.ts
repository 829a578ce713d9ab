/*
 * Defines the namespaced ServiceAccount kind, with its tokens and kind check. Its two lists of
 * references lie at the top level of the object, and the getters make a missing list an empty one.
 */
import type { LocalObjectReference, ObjectReference } from "kubernetes-types/core/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class ServiceAccount extends KubeObject {
  static readonly kind = "ServiceAccount";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/serviceaccounts";
  declare readonly secrets?: readonly ObjectReference[];
  /**
   * These references hold a name alone, since Kubernetes looks for pull secrets in the namespace
   * of the pod.
   */
  declare readonly imagePullSecrets?: readonly LocalObjectReference[];

  /**
   * Gives references, not secrets: one may name a secret that doesn't exist.
   */
  getSecrets(): readonly ObjectReference[] {
    return this.secrets ?? [];
  }

  getImagePullSecrets(): readonly LocalObjectReference[] {
    return this.imagePullSecrets ?? [];
  }
}

export const serviceAccountKindBunch = declareNamespacedKind(ServiceAccount);
export const serviceAccountApiInjectionToken = serviceAccountKindBunch.apiInjectionToken;
export const serviceAccountStoreInjectionToken = serviceAccountKindBunch.storeInjectionToken;
export const serviceAccountsInjectionToken =
  serviceAccountKindBunch.consumables.resourcesInjectionToken;
export const isServiceAccount = serviceAccountKindBunch.isOfKind;
