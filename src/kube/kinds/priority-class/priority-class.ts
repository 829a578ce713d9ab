/*
 * Describes priority classes, a cluster-wide kind, with tokens for their API and store. Their data
 * lies at the top level of the object, not under a spec, so the class itself declares the fields.
 */
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class PriorityClass extends KubeObject {
  static readonly kind = "PriorityClass";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/scheduling.k8s.io/v1/priorityclasses";
  declare readonly value?: number;
  declare readonly globalDefault?: boolean;
  declare readonly description?: string;
  declare readonly preemptionPolicy?: string;
}

export const priorityClassKindBunch = declareClusterKind(PriorityClass);
export const priorityClassApiInjectionToken = priorityClassKindBunch.apiInjectionToken;
export const priorityClassStoreInjectionToken = priorityClassKindBunch.storeInjectionToken;
