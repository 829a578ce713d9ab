/*
 * Describes cluster roles and declares their API and store for injection.
 */
import type { ClusterRole as Document, PolicyRule } from "kubernetes-types/rbac/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class ClusterRole extends KubeObject {
  static readonly kind = "ClusterRole";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/rbac.authorization.k8s.io/v1/clusterroles";
  declare readonly rules?: readonly PolicyRule[];
  /**
   * Selects other cluster roles whose rules Kubernetes gathers into this one, overwriting rules
   * written here by hand.
   */
  declare readonly aggregationRule?: Document["aggregationRule"];

  /**
   * Empty for a role without rules, so callers can go through them unchecked.
   */
  getRules(): readonly PolicyRule[] {
    return this.rules ?? [];
  }
}

export const clusterRoleKindBunch = declareClusterKind(ClusterRole);
export const clusterRoleApiInjectionToken = clusterRoleKindBunch.apiInjectionToken;
export const clusterRoleStoreInjectionToken = clusterRoleKindBunch.storeInjectionToken;
