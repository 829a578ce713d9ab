/*
 * Joins the list page and the details of cluster role bindings, both built on the same kind bunch.
 * One dialog serves both: the list opens it in create mode, the subjects section in edit mode with
 * the shown binding. The list's bunch also yields the tokens for showing its tab and navigating to
 * it.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import {
  type ClusterRoleBinding,
  clusterRoleBindingKindBunch,
  clusterRoleBindingStoreInjectionToken,
} from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import { openClusterRoleBindingDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { getSubjectsSection } from "#resources/details/access/page/binding-subjects.tsx";
import { roleRow } from "#resources/details/access/page/role-row.tsx";
import { clusterRoleBindingDetailsBindingsComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";

/**
 * In Kubernetes a roleRef holds an API group but no version, so the Role column supplies the full
 * apiVersion for its reference.
 */
export const clusterRoleBindingBunch = getKindList(clusterRoleBindingKindBunch, {
  newObject: {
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

/**
 * The table id and the table kind are the same value under two names.
 */
export const {
  kind: clusterRoleBindingTableId,
  kind: clusterRoleBindingsTableKind,
  columnInjectionToken: clusterRoleBindingColumnInjectionToken,
  showTabBunch: showClusterRoleBindingsTabBunch,
  showTabInjectionToken: showClusterRoleBindingsTabInjectionToken,
  navigationTargetKind: clusterRoleBindingsNavigationTargetKind,
  navigateToInjectionToken: navigateToClusterRoleBindingsInjectionToken,
} = clusterRoleBindingBunch;

export const clusterRoleBindingDetailsInjectable = getKindDetails(clusterRoleBindingKindBunch, {
  firstRows: [roleRow],
  sections: [
    getSubjectsSection({
      storeInjectionToken: clusterRoleBindingStoreInjectionToken,
      viewInjectionToken: clusterRoleBindingDetailsBindingsComponentInjectionToken,
      addTooltip: "Add bindings to",
      // Injecting has to happen while the section renders, so the hook fetches the dialog opener
      // first and returns a plain callback for the click.
      useEdit: ({ object, clusterId, tabId }) => {
        const open = useInject(openClusterRoleBindingDialogInjectionToken);

        return () => open({ mode: "edit", clusterRoleBinding: object, clusterId, tabId });
      },
    }),
  ],
});
