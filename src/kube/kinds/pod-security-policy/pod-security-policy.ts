/*
 * Declares a cluster-wide kind without getters of its own, and the tokens for its API and store.
 * Kubernetes has since removed this kind, so newer clusters don't serve its path.
 */
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class PodSecurityPolicy extends KubeObject {
  static readonly kind = "PodSecurityPolicy";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/policy/v1beta1/podsecuritypolicies";
}

export const podSecurityPolicyKindBunch = declareClusterKind(PodSecurityPolicy);
export const podSecurityPolicyApiInjectionToken = podSecurityPolicyKindBunch.apiInjectionToken;
export const podSecurityPolicyStoreInjectionToken = podSecurityPolicyKindBunch.storeInjectionToken;
