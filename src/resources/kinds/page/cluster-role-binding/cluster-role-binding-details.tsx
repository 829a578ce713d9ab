import { ClusterRoleBinding } from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import { roleRow, subjectsSection } from "#resources/details/access/page/binding-rows.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";

export const clusterRoleBindingDetailsInjectable = getKindDetails(ClusterRoleBinding, {
  firstRows: [roleRow],
  sections: [subjectsSection],
});
