/*
 * Sets up the details of a cluster role binding: the role comes first, and a section on the
 * subjects works on the binding store. Editing opens the dialog in edit mode and hands it the
 * shown binding along with its cluster and tab.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import {
  ClusterRoleBinding,
  clusterRoleBindingStoreInjectionToken,
} from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import { openClusterRoleBindingDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { getSubjectsSection } from "#resources/details/access/page/binding-subjects.tsx";
import { roleRow } from "#resources/details/access/page/role-row.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";

export const clusterRoleBindingDetailsInjectable = getKindDetails(ClusterRoleBinding, {
  firstRows: [roleRow],
  sections: [
    getSubjectsSection({
      storeInjectionToken: clusterRoleBindingStoreInjectionToken,
      addTooltip: "Add bindings to",
      // This is a hook, since it injects; the dialog opens only when the function it returns is
      // called.
      useEdit: ({ object, clusterId, tabId }) => {
        const open = useInject(openClusterRoleBindingDialogInjectionToken);

        return () => open({ mode: "edit", clusterRoleBinding: object, clusterId, tabId });
      },
    }),
  ],
});
