/*
 * Reads the limits, the metrics and the state of an autoscaler, with 0 or an empty list for what
 * is missing. Wanted metrics come from the spec and measured ones from the status, so the second
 * list may be empty while the first is not. Conditions are made readable by a shared helper before
 * they are filtered. The API and store tokens are taken from the declared kind.
 */
import type {
  HorizontalPodAutoscalerSpec,
  HorizontalPodAutoscalerStatus,
  MetricSpec,
  MetricStatus,
} from "kubernetes-types/autoscaling/v2.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import { getReadableConditions, type ReadableCondition } from "../readable-conditions.ts";

export class HorizontalPodAutoscaler extends KubeObject<
  HorizontalPodAutoscalerSpec,
  HorizontalPodAutoscalerStatus
> {
  static readonly kind = "HorizontalPodAutoscaler";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/autoscaling/v2/horizontalpodautoscalers";

  /**
   * A result of 0 can also mean that the field was left out of the spec.
   */
  getMinPods(): number {
    return this.spec.minReplicas ?? 0;
  }

  getMaxPods(): number {
    return this.spec.maxReplicas ?? 0;
  }

  getReplicas(): number {
    return this.status?.currentReplicas ?? 0;
  }

  getMetrics(): readonly MetricSpec[] {
    return this.spec.metrics ?? [];
  }

  getCurrentMetrics(): readonly MetricStatus[] {
    return this.status?.currentMetrics ?? [];
  }

  getConditions(): readonly ReadableCondition[] {
    return getReadableConditions(this.status?.conditions);
  }

  /**
   * Filters by the isReady flag of the readable conditions, not by the raw status, so what counts
   * as ready is decided in the shared helper.
   */
  getReadyConditions(): readonly ReadableCondition[] {
    return this.getConditions().filter(({ isReady }) => isReady);
  }
}

export const horizontalPodAutoscalerKindBunch = declareNamespacedKind(HorizontalPodAutoscaler, {
  // Even earlier versions have their metrics in another form.
  api: { checkPreferredVersion: true, allowedUsableVersions: { autoscaling: ["v2", "v2beta2"] } },
});
export const horizontalPodAutoscalerApiInjectionToken =
  horizontalPodAutoscalerKindBunch.apiInjectionToken;
export const horizontalPodAutoscalerStoreInjectionToken =
  horizontalPodAutoscalerKindBunch.storeInjectionToken;
