/*
 * Defines the StatefulSet kind as a workload, with an API class that inherits scaling and
 * restarting from WorkloadApi. The declaration joins the two, and the tokens and the kind check
 * are read off it.
 */
import type { StatefulSetSpec, StatefulSetStatus } from "kubernetes-types/apps/v1.d.ts";
import { Workload } from "#kube/kinds/workload/workload.ts";
import { WorkloadApi } from "#kube/kinds/workload/workload-api.ts";
import { getApiClass } from "../api-class.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class StatefulSet extends Workload<StatefulSetSpec, StatefulSetStatus> {
  static readonly kind = "StatefulSet";
  static readonly apiBase = "/apis/apps/v1/statefulsets";

  /**
   * The number asked for in the spec, not the number running: while a set grows from 1 to 3 this
   * already gives 3.
   */
  getReplicas(): number {
    return this.getDesiredReplicas();
  }
}

export class StatefulSetApi extends getApiClass(StatefulSet, WorkloadApi<StatefulSet>) {}

export const statefulSetKindBunch = declareNamespacedKind(StatefulSet, {
  ApiClass: StatefulSetApi,
});
export const statefulSetApiInjectionToken = statefulSetKindBunch.apiInjectionToken;
export const statefulSetStoreInjectionToken = statefulSetKindBunch.storeInjectionToken;
export const statefulSetsInjectionToken = statefulSetKindBunch.consumables.resourcesInjectionToken;
export const isStatefulSet = statefulSetKindBunch.isOfKind;
