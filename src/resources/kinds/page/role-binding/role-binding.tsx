/*
 * Registers both the list and the details of role bindings from one kind bunch. The two share a
 * dialog: the list opens it to create a binding, and the subjects section opens it to edit the one
 * on show.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import {
  type RoleBinding,
  roleBindingKindBunch,
  roleBindingStoreInjectionToken,
} from "#kube/kinds/role-binding/role-binding.ts";
import { openRoleBindingDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { getSubjectsSection } from "#resources/details/access/page/binding-subjects.tsx";
import { roleRow } from "#resources/details/access/page/role-row.tsx";
import { roleBindingDetailsBindingsComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";

/**
 * For the role link, the binding's own namespace is passed on only if the role is a Role. A
 * binding in "dev" to the ClusterRole "view" gives the name "view" and no namespace, as cluster
 * roles have none.
 */
export const roleBindingBunch = getKindList(roleBindingKindBunch, {
  newObject: {
    // `mode` is set after the spread so that it wins over a field of that name in `tab`.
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

/**
 * The table id and the table kind are one value under two names.
 */
export const {
  kind: roleBindingTableId,
  kind: roleBindingsTableKind,
  columnInjectionToken: roleBindingColumnInjectionToken,
  showTabBunch: showRoleBindingsTabBunch,
  showTabInjectionToken: showRoleBindingsTabInjectionToken,
  navigationTargetKind: roleBindingsNavigationTargetKind,
  navigateToInjectionToken: navigateToRoleBindingsInjectionToken,
} = roleBindingBunch;

export const roleBindingDetailsInjectable = getKindDetails(roleBindingKindBunch, {
  firstRows: [roleRow],
  sections: [
    getSubjectsSection({
      storeInjectionToken: roleBindingStoreInjectionToken,
      viewInjectionToken: roleBindingDetailsBindingsComponentInjectionToken,
      addTooltip: "Edit bindings of",
      // This is a hook, called while rendering, that returns the handler.
      useEdit: ({ object, clusterId, tabId }) => {
        const open = useInject(openRoleBindingDialogInjectionToken);

        // The whole binding goes to the dialog, with the cluster and the tab it was opened from.
        return () => open({ mode: "edit", roleBinding: object, clusterId, tabId });
      },
    }),
  ],
});
