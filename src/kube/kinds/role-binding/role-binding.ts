import { Binding } from "#kube/kinds/binding/binding.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class RoleBinding extends Binding {
  static readonly kind = "RoleBinding";
  static readonly apiBase = "/apis/rbac.authorization.k8s.io/v1/rolebindings";
  static readonly namespaced = true;
}

export const roleBindingKindBunch = declareNamespacedKind(RoleBinding);
export const roleBindingApiInjectionToken = roleBindingKindBunch.apiInjectionToken;
export const roleBindingStoreInjectionToken = roleBindingKindBunch.storeInjectionToken;
