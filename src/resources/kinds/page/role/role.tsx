/*
 * Registers the list and the details of roles from one kind bunch. The list brings no columns of
 * its own, and the details consist of the section with the policy rules.
 */
import { roleKindBunch } from "#kube/kinds/role/role.ts";
import { openAddRoleDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { rulesSection } from "#resources/details/access/page/policy-rules.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const roleBunch = getKindList(roleKindBunch, {
  newObject: { openDialog: (di, tab) => di.inject(openAddRoleDialogInjectionToken)(tab) },
  columns: [],
});

/**
 * `kind` is read twice on purpose of naming: the table id and the table kind are equal.
 */
export const {
  kind: roleTableId,
  kind: rolesTableKind,
  columnInjectionToken: roleColumnInjectionToken,
  showTabBunch: showRolesTabBunch,
  showTabInjectionToken: showRolesTabInjectionToken,
  navigationTargetKind: rolesNavigationTargetKind,
  navigateToInjectionToken: navigateToRolesInjectionToken,
} = roleBunch;

export const roleDetailsInjectable = getKindDetails(roleKindBunch, { sections: [rulesSection] });
