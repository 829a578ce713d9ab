/*
 * Describes leases, which are namespaced, as a kind of Kubernetes object, and declares the tokens
 * by which their API and their store are injected; the static fields tell where they are served.
 */
import type { LeaseSpec } from "kubernetes-types/coordination/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class Lease extends KubeObject<LeaseSpec> {
  static readonly kind = "Lease";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/coordination.k8s.io/v1/leases";
}

export const leaseKindBunch = declareNamespacedKind(Lease);
export const leaseApiInjectionToken = leaseKindBunch.apiInjectionToken;
export const leaseStoreInjectionToken = leaseKindBunch.storeInjectionToken;
