import {
  NetworkPolicy,
  networkPolicyStoreInjectionToken,
} from "#kube/kinds/network-policy/network-policy.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const networkPolicyBunch = getKindList({
  id: "network-policies",
  kindClass: NetworkPolicy,
  storeInjectionToken: networkPolicyStoreInjectionToken,
  columns: [
    ["Policy types", 160, (policy) => policy.getTypes()],
    [
      "Pod selector",
      240,
      (policy) =>
        Object.entries(policy.spec.podSelector?.matchLabels ?? {}).map(
          ([name, value]) => `${name}=${value}`,
        ),
    ],
  ],
});

export const networkPolicyTableId = networkPolicyBunch.kind;
export const networkPolicyColumnInjectionToken =
  networkPolicyBunch.contributables.columnInjectionToken;
