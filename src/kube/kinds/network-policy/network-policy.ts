/*
 * Describes network policies as a namespaced kind and declares the tokens for their API and store.
 */
import type { NetworkPolicySpec } from "kubernetes-types/networking/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class NetworkPolicy extends KubeObject<NetworkPolicySpec> {
  static readonly kind = "NetworkPolicy";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/networking.k8s.io/v1/networkpolicies";

  /** "Ingress" and "Egress" */
  getTypes(): readonly string[] {
    return this.spec.policyTypes ?? [];
  }
}

export const networkPolicyKindBunch = declareNamespacedKind(NetworkPolicy);
export const networkPolicyApiInjectionToken = networkPolicyKindBunch.apiInjectionToken;
export const networkPolicyStoreInjectionToken = networkPolicyKindBunch.storeInjectionToken;
