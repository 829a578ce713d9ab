/*
 * Defines the namespaced Role kind, whose rules lie at the top level of the object and not in a
 * spec.
 */
import type { PolicyRule } from "kubernetes-types/rbac/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class Role extends KubeObject {
  static readonly kind = "Role";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/rbac.authorization.k8s.io/v1/roles";
  declare readonly rules?: readonly PolicyRule[];

  /**
   * A role without rules gives an empty list, so callers can iterate without a check.
   */
  getRules(): readonly PolicyRule[] {
    return this.rules ?? [];
  }
}

export const roleKindBunch = declareNamespacedKind(Role);
export const roleApiInjectionToken = roleKindBunch.apiInjectionToken;
export const roleStoreInjectionToken = roleKindBunch.storeInjectionToken;
