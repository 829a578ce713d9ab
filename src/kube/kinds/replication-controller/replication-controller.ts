/*
 * Defines the ReplicationController kind, whose behaviour comes whole from Workload and
 * WorkloadApi. The class supplies the kind and path, the API class is built from it, and the
 * declaration joins the two and yields the tokens and the kind check.
 */
import type {
  ReplicationControllerSpec,
  ReplicationControllerStatus,
} from "kubernetes-types/core/v1.d.ts";
import { Workload } from "#kube/kinds/workload/workload.ts";
import { WorkloadApi } from "#kube/kinds/workload/workload-api.ts";
import { getApiClass } from "../api-class.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class ReplicationController extends Workload<
  ReplicationControllerSpec,
  ReplicationControllerStatus
> {
  static readonly kind = "ReplicationController";
  /**
   * The kind is of the core group, so its path starts with `/api/v1` and not with `/apis` and a
   * group name, as that of replica sets does.
   */
  static readonly apiBase = "/api/v1/replicationcontrollers";
}

export class ReplicationControllerApi extends getApiClass(
  ReplicationController,
  WorkloadApi<ReplicationController>,
) {}

export const replicationControllerKindBunch = declareNamespacedKind(ReplicationController, {
  ApiClass: ReplicationControllerApi,
});
export const replicationControllerApiInjectionToken =
  replicationControllerKindBunch.apiInjectionToken;
export const replicationControllerStoreInjectionToken =
  replicationControllerKindBunch.storeInjectionToken;
export const replicationControllersInjectionToken =
  replicationControllerKindBunch.consumables.resourcesInjectionToken;
export const isReplicationController = replicationControllerKindBunch.isOfKind;
