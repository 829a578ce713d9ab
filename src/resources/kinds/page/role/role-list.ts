import { Role, roleStoreInjectionToken } from "#kube/kinds/role/role.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const roleBunch = getKindList({
  id: "roles",
  kindClass: Role,
  storeInjectionToken: roleStoreInjectionToken,
  columns: [],
});

export const roleTableId = roleBunch.kind;
export const roleColumnInjectionToken = roleBunch.contributables.columnInjectionToken;
