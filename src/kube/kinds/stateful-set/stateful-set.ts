import type { StatefulSetSpec, StatefulSetStatus } from "kubernetes-types/apps/v1.d.ts";
import { Workload } from "#kube/kinds/workload/workload.ts";
import { WorkloadApi } from "#kube/kinds/workload/workload-api.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class StatefulSet extends Workload<StatefulSetSpec, StatefulSetStatus> {
  static readonly kind = "StatefulSet";
  static readonly apiBase = "/apis/apps/v1/statefulsets";

  getReplicas(): number {
    return this.getDesiredReplicas();
  }
}

export const statefulSetKindBunch = declareNamespacedKind(StatefulSet, {
  ApiClass: WorkloadApi<StatefulSet>,
});
export const statefulSetApiInjectionToken = statefulSetKindBunch.apiInjectionToken;
export const statefulSetStoreInjectionToken = statefulSetKindBunch.storeInjectionToken;
export const isStatefulSet = statefulSetKindBunch.isOfKind;
