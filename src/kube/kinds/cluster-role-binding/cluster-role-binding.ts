import { Binding } from "#kube/kinds/binding/binding.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class ClusterRoleBinding extends Binding {
  static readonly kind = "ClusterRoleBinding";
  static readonly apiBase = "/apis/rbac.authorization.k8s.io/v1/clusterrolebindings";
  static readonly namespaced = false;
}

export const clusterRoleBindingKindBunch = declareClusterKind(ClusterRoleBinding);
export const clusterRoleBindingApiInjectionToken = clusterRoleBindingKindBunch.apiInjectionToken;
export const clusterRoleBindingStoreInjectionToken =
  clusterRoleBindingKindBunch.storeInjectionToken;
