/*
 * Sets up the details of a role binding: a row for its role, then a section for its subjects that
 * works on the role binding store and hands editing over to the dialog also used for creating.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import {
  RoleBinding,
  roleBindingStoreInjectionToken,
} from "#kube/kinds/role-binding/role-binding.ts";
import { openRoleBindingDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { getSubjectsSection } from "#resources/details/access/page/binding-subjects.tsx";
import { roleRow } from "#resources/details/access/page/role-row.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";

export const roleBindingDetailsInjectable = getKindDetails(RoleBinding, {
  firstRows: [roleRow],
  sections: [
    getSubjectsSection({
      storeInjectionToken: roleBindingStoreInjectionToken,
      addTooltip: "Edit bindings of",
      // It injects through a hook, so it has to be called while rendering; only the function it
      // returns belongs in an event handler.
      useEdit: ({ object, clusterId, tabId }) => {
        const open = useInject(openRoleBindingDialogInjectionToken);

        return () => open({ mode: "edit", roleBinding: object, clusterId, tabId });
      },
    }),
  ],
});
