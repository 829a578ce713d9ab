/*
 * Defines the RuntimeClass kind, which belongs to the cluster and not to a namespace, hence the
 * cluster declaration.
 */
import type { Overhead, Scheduling } from "kubernetes-types/node/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class RuntimeClass extends KubeObject {
  static readonly kind = "RuntimeClass";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/node.k8s.io/v1/runtimeclasses";
  /**
   * `declare` adds a type but no field: a plain field would be set to undefined after the base
   * constructor had run.
   */
  declare readonly handler?: string;
  declare readonly overhead?: Overhead;
  declare readonly scheduling?: Scheduling;
}

export const runtimeClassKindBunch = declareClusterKind(RuntimeClass);
export const runtimeClassApiInjectionToken = runtimeClassKindBunch.apiInjectionToken;
export const runtimeClassStoreInjectionToken = runtimeClassKindBunch.storeInjectionToken;
