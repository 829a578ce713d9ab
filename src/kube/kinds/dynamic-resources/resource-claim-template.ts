/*
 * Models the templates from which claims are made, and declares their API and store. The spec of a
 * template wraps a whole claim spec, so the getters go one level deeper than those of a claim.
 */
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import type { DeviceRequest, ResourceClaimSpec } from "./resource-claim.ts";

/** Gives each pod that names it a claim of its own. */
export class ResourceClaimTemplate extends KubeObject<{ readonly spec: ResourceClaimSpec }> {
  static readonly kind = "ResourceClaimTemplate";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/resource.k8s.io/v1/resourceclaimtemplates";

  /**
   * The outer `spec` belongs to the template, the inner one to the claims made from it.
   */
  getClaimSpec(): ResourceClaimSpec | undefined {
    return this.spec.spec;
  }

  getDeviceRequests(): readonly DeviceRequest[] {
    return this.getClaimSpec()?.devices?.requests ?? [];
  }
}

export const resourceClaimTemplatesKindBunch = declareNamespacedKind(ResourceClaimTemplate, {
  api: { checkPreferredVersion: true },
});
export const resourceClaimTemplateStoreInjectionToken =
  resourceClaimTemplatesKindBunch.storeInjectionToken;
