/*
 * Sets up the list of PodSecurityPolicies from their class and store, with no columns of its own,
 * and exports what others need to address the table or add columns to it.
 */
import {
  PodSecurityPolicy,
  podSecurityPolicyStoreInjectionToken,
} from "#kube/kinds/pod-security-policy/pod-security-policy.ts";
import { podSecurityPoliciesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const podSecurityPolicyBunch = getKindList({
  id: podSecurityPoliciesTableKind,
  kindClass: PodSecurityPolicy,
  storeInjectionToken: podSecurityPolicyStoreInjectionToken,
  columns: [],
});

export const podSecurityPolicyTableId = podSecurityPolicyBunch.kind;
export const podSecurityPolicyColumnInjectionToken =
  podSecurityPolicyBunch.contributables.columnInjectionToken;
