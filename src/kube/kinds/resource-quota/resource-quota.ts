/*
 * Defines the namespaced ResourceQuota kind with typed spec and status and no methods of its own.
 * The declaration is given no API or store class, so it is left to its defaults for both.
 */
import type { ResourceQuotaSpec, ResourceQuotaStatus } from "kubernetes-types/core/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class ResourceQuota extends KubeObject<ResourceQuotaSpec, ResourceQuotaStatus> {
  static readonly kind = "ResourceQuota";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/resourcequotas";
}

export const resourceQuotaKindBunch = declareNamespacedKind(ResourceQuota);
export const resourceQuotaApiInjectionToken = resourceQuotaKindBunch.apiInjectionToken;
export const resourceQuotaStoreInjectionToken = resourceQuotaKindBunch.storeInjectionToken;
