import { RoleBinding } from "#kube/kinds/role-binding/role-binding.ts";
import { roleRow, subjectsSection } from "#resources/details/access/page/binding-rows.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";

export const roleBindingDetailsInjectable = getKindDetails(RoleBinding, {
  firstRows: [roleRow],
  sections: [subjectsSection],
});
