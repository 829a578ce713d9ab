import {
  ClusterRoleBinding,
  clusterRoleBindingStoreInjectionToken,
} from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const clusterRoleBindingBunch = getKindList({
  id: "cluster-role-bindings",
  kindClass: ClusterRoleBinding,
  storeInjectionToken: clusterRoleBindingStoreInjectionToken,
  columns: [
    ["Role", 200, (binding) => binding.roleRef.name],
    ["Bindings", 300, (binding) => binding.getSubjectNames()],
  ],
});

export const clusterRoleBindingTableId = clusterRoleBindingBunch.kind;
export const clusterRoleBindingColumnInjectionToken =
  clusterRoleBindingBunch.contributables.columnInjectionToken;
