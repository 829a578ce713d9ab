/*
 * Describes daemon sets, reads their pod counts from the status, and declares their API and store
 * for injection. What they share with other workloads comes from the base classes.
 */
import type { DaemonSetSpec, DaemonSetStatus } from "kubernetes-types/apps/v1.d.ts";
import { Workload } from "#kube/kinds/workload/workload.ts";
import { WorkloadApi } from "#kube/kinds/workload/workload-api.ts";
import { getApiClass } from "../api-class.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class DaemonSet extends Workload<DaemonSetSpec, DaemonSetStatus> {
  static readonly kind = "DaemonSet";
  static readonly apiBase = "/apis/apps/v1/daemonsets";

  /**
   * How many nodes should run the pod. Nodes decide this and not a replica count in the spec, so
   * it is read from the status and is 0 until that is filled in.
   */
  getDesiredNumber(): number {
    return this.status?.desiredNumberScheduled ?? 0;
  }

  getCurrentNumber(): number {
    return this.status?.currentNumberScheduled ?? 0;
  }

  getReadyNumber(): number {
    return this.status?.numberReady ?? 0;
  }

  getUpdatedNumberScheduled(): number {
    return this.status?.updatedNumberScheduled ?? 0;
  }

  getAvailableNumber(): number {
    return this.status?.numberAvailable ?? 0;
  }
}

/**
 * Adds nothing of its own, but gives the declaration below a class that joins the workload verbs
 * with this kind.
 */
export class DaemonSetApi extends getApiClass(DaemonSet, WorkloadApi<DaemonSet>) {}

export const daemonSetKindBunch = declareNamespacedKind(DaemonSet, {
  ApiClass: DaemonSetApi,
});
export const daemonSetApiInjectionToken = daemonSetKindBunch.apiInjectionToken;
export const daemonSetStoreInjectionToken = daemonSetKindBunch.storeInjectionToken;
export const daemonSetsInjectionToken = daemonSetKindBunch.consumables.resourcesInjectionToken;
export const isDaemonSet = daemonSetKindBunch.isOfKind;
