/*
 * Defines the RoleBinding kind and a store that can also change the subjects of a binding. The
 * store's methods pass themselves on to functions shared through the binding module, with the
 * store as first argument.
 */
import type { Subject } from "kubernetes-types/rbac/v1.d.ts";
import { Binding, removeSubjects, updateSubjects } from "#kube/kinds/binding/binding.ts";
import { NamespacedKubeObjectStore } from "#kube/stores/namespaced-store.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class RoleBinding extends Binding {
  static readonly kind = "RoleBinding";
  static readonly apiBase = "/apis/rbac.authorization.k8s.io/v1/rolebindings";
  static readonly namespaced = true;
}

export class RoleBindingStore extends NamespacedKubeObjectStore<RoleBinding> {
  updateSubjects(binding: RoleBinding, subjects: readonly Subject[]): Promise<RoleBinding> {
    // The bare name is the imported function, not this method, so the call doesn't recurse.
    return updateSubjects(this, binding, subjects);
  }

  removeSubjects(binding: RoleBinding, removed: Iterable<Subject>): Promise<RoleBinding> {
    return removeSubjects(this, binding, removed);
  }
}

/**
 * Without this factory the store behind the token would lack the two subject methods.
 */
export const roleBindingKindBunch = declareNamespacedKind(RoleBinding, {
  createStore: (dependencies, api) => new RoleBindingStore(dependencies, api),
});
export const roleBindingApiInjectionToken = roleBindingKindBunch.apiInjectionToken;
export const roleBindingStoreInjectionToken = roleBindingKindBunch.storeInjectionToken;
