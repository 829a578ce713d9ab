/*
 * Registers the list of role bindings, with a column that links to the bound role and one that
 * names the subjects. New bindings are made in the same dialog that edits them, told apart by
 * `mode`.
 */
import {
  RoleBinding,
  roleBindingStoreInjectionToken,
} from "#kube/kinds/role-binding/role-binding.ts";
import { openRoleBindingDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { roleBindingsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";

/**
 * The link gets a namespace only for a Role: a binding in "dev" to a Role leads to "dev", while a
 * ClusterRole belongs to no namespace.
 */
export const roleBindingBunch = getKindList({
  id: roleBindingsTableKind,
  kindClass: RoleBinding,
  storeInjectionToken: roleBindingStoreInjectionToken,
  newObject: {
    // `mode` follows the spread, so nothing in `tab` can override it.
    openDialog: (di, tab) =>
      di.inject(openRoleBindingDialogInjectionToken)({ ...tab, mode: "create" }),
  },
  columns: [
    getReferenceColumn(
      "Role",
      200,
      ({ roleRef: { kind, name }, metadata: { namespace } }: RoleBinding) => ({
        apiVersion: "rbac.authorization.k8s.io/v1",
        kind,
        name,
        namespace: kind === "Role" ? namespace : undefined,
      }),
    ),
    ["Bindings", 320, (binding) => binding.getSubjectNames()],
  ],
});

export const roleBindingTableId = roleBindingBunch.kind;
export const roleBindingColumnInjectionToken = roleBindingBunch.contributables.columnInjectionToken;
