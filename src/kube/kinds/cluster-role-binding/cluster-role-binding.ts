import { Binding } from "#kube/kinds/binding/binding.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class ClusterRoleBinding extends Binding {
  static readonly kind = "ClusterRoleBinding";
  static readonly apiBase = "/apis/rbac.authorization.k8s.io/v1/clusterrolebindings";
  static readonly namespaced = false;
}

export const clusterRoleBindings = declareClusterKind(ClusterRoleBinding);
export const clusterRoleBindingApiInjectionToken = clusterRoleBindings.apiInjectionToken;
export const clusterRoleBindingStoreInjectionToken = clusterRoleBindings.storeInjectionToken;
