import { Role, roleStoreInjectionToken } from "#kube/kinds/role/role.ts";
import { rolesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const roleBunch = getKindList({
  id: rolesTableKind,
  kindClass: Role,
  storeInjectionToken: roleStoreInjectionToken,
  columns: [],
});

export const roleTableId = roleBunch.kind;
export const roleColumnInjectionToken = roleBunch.contributables.columnInjectionToken;
