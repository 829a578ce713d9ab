/*
 * Registers the list of roles, which adds no columns of its own and opens the dialog for adding a
 * role in the tab it is given.
 */
import { Role, roleStoreInjectionToken } from "#kube/kinds/role/role.ts";
import { openAddRoleDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { rolesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const roleBunch = getKindList({
  id: rolesTableKind,
  kindClass: Role,
  storeInjectionToken: roleStoreInjectionToken,
  newObject: { openDialog: (di, tab) => di.inject(openAddRoleDialogInjectionToken)(tab) },
  columns: [],
});

/**
 * Taken from the bunch, so it follows the id given above.
 */
export const roleTableId = roleBunch.kind;
export const roleColumnInjectionToken = roleBunch.contributables.columnInjectionToken;
