/*
 * Builds the list page of cluster role bindings, with a column that refers to the role and one for
 * the subjects' names, and hands out its kind and column token. New bindings start in a dialog
 * that is opened from the list.
 */
import {
  ClusterRoleBinding,
  clusterRoleBindingStoreInjectionToken,
} from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import { openClusterRoleBindingDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { clusterRoleBindingsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";

export const clusterRoleBindingBunch = getKindList({
  id: clusterRoleBindingsTableKind,
  kindClass: ClusterRoleBinding,
  storeInjectionToken: clusterRoleBindingStoreInjectionToken,
  newObject: {
    // The mode is set after the spread, so nothing in the tab can turn a creation into an edit.
    openDialog: (di, tab) =>
      di.inject(openClusterRoleBindingDialogInjectionToken)({ ...tab, mode: "create" }),
  },
  columns: [
    getReferenceColumn("Role", 200, ({ roleRef: { kind, name } }: ClusterRoleBinding) => ({
      apiVersion: "rbac.authorization.k8s.io/v1",
      kind,
      name,
    })),
    ["Bindings", 320, (binding) => binding.getSubjectNames()],
  ],
});

export const clusterRoleBindingTableId = clusterRoleBindingBunch.kind;
export const clusterRoleBindingColumnInjectionToken =
  clusterRoleBindingBunch.contributables.columnInjectionToken;
