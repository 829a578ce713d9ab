import {
  RoleBinding,
  roleBindingStoreInjectionToken,
} from "#kube/kinds/role-binding/role-binding.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const roleBindingBunch = getKindList({
  id: "role-bindings",
  kindClass: RoleBinding,
  storeInjectionToken: roleBindingStoreInjectionToken,
  columns: [
    ["Role", 200, (binding) => `${binding.roleRef.kind}/${binding.roleRef.name}`],
    ["Bindings", 300, (binding) => binding.getSubjectNames()],
  ],
});

export const roleBindingTableId = roleBindingBunch.kind;
export const roleBindingColumnInjectionToken = roleBindingBunch.contributables.columnInjectionToken;
