import {
  ClusterRole,
  clusterRoleStoreInjectionToken,
} from "#kube/kinds/cluster-role/cluster-role.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const clusterRoleBunch = getKindList({
  id: "cluster-roles",
  kindClass: ClusterRole,
  storeInjectionToken: clusterRoleStoreInjectionToken,
  columns: [],
});

export const clusterRoleTableId = clusterRoleBunch.kind;
export const clusterRoleColumnInjectionToken = clusterRoleBunch.contributables.columnInjectionToken;
