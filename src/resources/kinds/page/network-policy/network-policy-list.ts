/*
 * Builds the list of network policies from their kind bunch and two extra columns, then hands out
 * the parts of the result under names of their own.
 */
import { networkPolicyKindBunch } from "#kube/kinds/network-policy/network-policy.ts";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const networkPolicyBunch = getKindList(networkPolicyKindBunch, {
  columns: [
    ["Policy Types", 160, (policy) => policy.getTypes()],
    ["Pod Selector", 240, (policy) => formatSelector(policy.spec.podSelector)],
  ],
});

/**
 * Property kind is read twice, so networkPolicyTableId and networkPoliciesTableKind hold the same
 * value and can't drift apart.
 */
export const {
  kind: networkPolicyTableId,
  kind: networkPoliciesTableKind,
  columnInjectionToken: networkPolicyColumnInjectionToken,
  showTabBunch: showNetworkPoliciesTabBunch,
  showTabInjectionToken: showNetworkPoliciesTabInjectionToken,
  navigationTargetKind: networkPoliciesNavigationTargetKind,
  navigateToInjectionToken: navigateToNetworkPoliciesInjectionToken,
} = networkPolicyBunch;
