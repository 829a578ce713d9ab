/*
 * Models a disruption budget: its limits come from the spec, its health counts from the status.
 */
import type {
  PodDisruptionBudgetSpec,
  PodDisruptionBudgetStatus,
} from "kubernetes-types/policy/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class PodDisruptionBudget extends KubeObject<
  PodDisruptionBudgetSpec,
  PodDisruptionBudgetStatus
> {
  static readonly kind = "PodDisruptionBudget";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/policy/v1/poddisruptionbudgets";

  /** A number, or a share such as "50%". */
  getMinAvailable(): number | string | undefined {
    return this.spec.minAvailable;
  }

  getMaxUnavailable(): number | string | undefined {
    // Kubernetes accepts only one of this and minAvailable in a budget, so at least one of the two
    // getters gives undefined.
    return this.spec.maxUnavailable;
  }

  getCurrentHealthy(): number | undefined {
    // Undefined without a status, which differs from a count of 0.
    return this.status?.currentHealthy;
  }

  getDesiredHealthy(): number | undefined {
    return this.status?.desiredHealthy;
  }
}

/**
 * The options allow v1beta1 of the "policy" group beside v1, although apiBase names v1.
 */
export const podDisruptionBudgetKindBunch = declareNamespacedKind(PodDisruptionBudget, {
  api: { checkPreferredVersion: true, allowedUsableVersions: { policy: ["v1", "v1beta1"] } },
});
export const podDisruptionBudgetApiInjectionToken = podDisruptionBudgetKindBunch.apiInjectionToken;
export const podDisruptionBudgetStoreInjectionToken =
  podDisruptionBudgetKindBunch.storeInjectionToken;
