/*
 * Binds the shared handling of subjects to cluster role bindings, which belong to no namespace.
 * The store's two methods pass themselves on as the store to patch through, and the work is done
 * by the functions of the same names that serve bindings in general.
 */
import type { Subject } from "kubernetes-types/rbac/v1.d.ts";
import { Binding, removeSubjects, updateSubjects } from "#kube/kinds/binding/binding.ts";
import { NonNamespacedKubeObjectStore } from "#kube/stores/non-namespaced-store.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class ClusterRoleBinding extends Binding {
  static readonly kind = "ClusterRoleBinding";
  static readonly apiBase = "/apis/rbac.authorization.k8s.io/v1/clusterrolebindings";
  static readonly namespaced = false;
}

export class ClusterRoleBindingStore extends NonNamespacedKubeObjectStore<ClusterRoleBinding> {
  updateSubjects(
    binding: ClusterRoleBinding,
    subjects: readonly Subject[],
  ): Promise<ClusterRoleBinding> {
    return updateSubjects(this, binding, subjects);
  }

  /**
   * Subjects are matched by kind, group, namespace and name, so equal copies will do in place of
   * the binding's own objects.
   */
  removeSubjects(
    binding: ClusterRoleBinding,
    removed: Iterable<Subject>,
  ): Promise<ClusterRoleBinding> {
    return removeSubjects(this, binding, removed);
  }
}

/**
 * Without createStore, the injected store would lack the two methods above.
 */
export const clusterRoleBindingKindBunch = declareClusterKind(ClusterRoleBinding, {
  createStore: (dependencies, api) => new ClusterRoleBindingStore(dependencies, api),
});
export const clusterRoleBindingApiInjectionToken = clusterRoleBindingKindBunch.apiInjectionToken;
export const clusterRoleBindingStoreInjectionToken =
  clusterRoleBindingKindBunch.storeInjectionToken;
