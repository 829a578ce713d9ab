/*
 * Models deployments and declares their API, store and type guard in one go. The getters read the
 * spec and status of the object and fill in a default where a field is absent, so callers get
 * plain numbers and strings. The exported tokens all come from the one bunch.
 */
import type { DeploymentSpec, DeploymentStatus } from "kubernetes-types/apps/v1.d.ts";
import { Workload } from "#kube/kinds/workload/workload.ts";
import { WorkloadApi } from "#kube/kinds/workload/workload-api.ts";
import { getApiClass } from "../api-class.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class Deployment extends Workload<DeploymentSpec, DeploymentStatus> {
  static readonly kind = "Deployment";
  static readonly apiBase = "/apis/apps/v1/deployments";

  getReplicas(): number {
    return this.getCurrentReplicas();
  }

  /**
   * Kubernetes leaves zero counts out of the status, so an absent field means 0.
   */
  getUnavailableReplicas(): number {
    return this.status?.unavailableReplicas ?? 0;
  }

  getUpdatedReplicas(): number {
    return this.status?.updatedReplicas ?? 0;
  }

  /**
   * The fallback here and the 600 seconds below are the defaults that Kubernetes itself applies.
   */
  getStrategyType(): string {
    return this.spec.strategy?.type ?? "RollingUpdate";
  }

  getProgressDeadlineSeconds(): number {
    return this.spec.progressDeadlineSeconds ?? 600;
  }
}

export class DeploymentApi extends getApiClass(Deployment, WorkloadApi<Deployment>) {}

/**
 * The API class is passed along so that what is injected by the API token has the workload verbs,
 * not just the common ones.
 */
export const deploymentKindBunch = declareNamespacedKind(Deployment, {
  ApiClass: DeploymentApi,
});
export const deploymentApiInjectionToken = deploymentKindBunch.apiInjectionToken;
export const deploymentStoreInjectionToken = deploymentKindBunch.storeInjectionToken;
export const deploymentsInjectionToken = deploymentKindBunch.consumables.resourcesInjectionToken;
export const isDeployment = deploymentKindBunch.isOfKind;
