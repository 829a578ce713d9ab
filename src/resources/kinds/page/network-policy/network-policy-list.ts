import {
  NetworkPolicy,
  networkPolicyStoreInjectionToken,
} from "#kube/kinds/network-policy/network-policy.ts";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { networkPoliciesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const networkPolicyBunch = getKindList({
  id: networkPoliciesTableKind,
  kindClass: NetworkPolicy,
  storeInjectionToken: networkPolicyStoreInjectionToken,
  columns: [
    ["Policy Types", 160, (policy) => policy.getTypes()],
    ["Pod Selector", 240, (policy) => formatSelector(policy.spec.podSelector)],
  ],
});

export const networkPolicyTableId = networkPolicyBunch.kind;
export const networkPolicyColumnInjectionToken =
  networkPolicyBunch.contributables.columnInjectionToken;
