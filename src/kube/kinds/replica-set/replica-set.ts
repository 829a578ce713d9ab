/*
 * Defines the ReplicaSet kind as a workload, with an API class that takes scaling and restarting
 * from WorkloadApi. Both go into one declaration, and the tokens and the kind check below are read
 * off its result. The getters of the class forward to replica counts that Workload reads from the
 * spec or the status.
 */
import type { ReplicaSetSpec, ReplicaSetStatus } from "kubernetes-types/apps/v1.d.ts";
import { Workload } from "#kube/kinds/workload/workload.ts";
import { WorkloadApi } from "#kube/kinds/workload/workload-api.ts";
import { getApiClass } from "../api-class.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class ReplicaSet extends Workload<ReplicaSetSpec, ReplicaSetStatus> {
  static readonly kind = "ReplicaSet";
  static readonly apiBase = "/apis/apps/v1/replicasets";

  getDesired(): number {
    return this.getDesiredReplicas();
  }

  /**
   * Counts available replicas rather than `status.replicas`: with 3 made, 2 ready and 1 available
   * this gives 1, below getReady.
   */
  getCurrent(): number {
    return this.getCurrentAvailableReplicas();
  }

  getReady(): number {
    return this.getCurrentReadyReplicas();
  }
}

export class ReplicaSetApi extends getApiClass(ReplicaSet, WorkloadApi<ReplicaSet>) {}

export const replicaSetKindBunch = declareNamespacedKind(ReplicaSet, {
  ApiClass: ReplicaSetApi,
});
export const replicaSetApiInjectionToken = replicaSetKindBunch.apiInjectionToken;
export const replicaSetStoreInjectionToken = replicaSetKindBunch.storeInjectionToken;
export const replicaSetsInjectionToken = replicaSetKindBunch.consumables.resourcesInjectionToken;
export const isReplicaSet = replicaSetKindBunch.isOfKind;
