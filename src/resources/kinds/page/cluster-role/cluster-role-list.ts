/*
 * Builds the list page of cluster roles, adds no columns to it, and hands out its kind and column
 * token. New roles start in a dialog, which gets the tab it was opened from.
 */
import {
  ClusterRole,
  clusterRoleStoreInjectionToken,
} from "#kube/kinds/cluster-role/cluster-role.ts";
import { openAddClusterRoleDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { clusterRolesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const clusterRoleBunch = getKindList({
  id: clusterRolesTableKind,
  kindClass: ClusterRole,
  storeInjectionToken: clusterRoleStoreInjectionToken,
  newObject: { openDialog: (di, tab) => di.inject(openAddClusterRoleDialogInjectionToken)(tab) },
  columns: [],
});

export const clusterRoleTableId = clusterRoleBunch.kind;
export const clusterRoleColumnInjectionToken = clusterRoleBunch.contributables.columnInjectionToken;
