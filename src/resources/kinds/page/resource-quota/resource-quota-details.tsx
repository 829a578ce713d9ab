/*
 * Describes the details of a ResourceQuota: its scopes, its scope selector as badges such as
 * "PriorityClass In high, low", and a section with the usage; an operator without values, such as
 * Exists, leaves no trailing space.
 */
import { ResourceQuota } from "#kube/kinds/resource-quota/resource-quota.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toBadges } from "#resources/details/page/values.tsx";
import { QuotaUsage } from "./quota-usage.tsx";

export const resourceQuotaDetailsInjectable = getKindDetails(ResourceQuota, {
  rows: [
    ["Scopes", ({ object }) => object.spec.scopes],
    [
      "Scope Selector",
      ({ object }) =>
        toBadges(
          object.spec.scopeSelector?.matchExpressions?.map(({ scopeName, operator, values = [] }) =>
            [scopeName, operator, values.join(", ")].filter(Boolean).join(" "),
          ),
        ),
    ],
  ],
  sections: [{ title: "Quotas", orderNumber: 10, Component: QuotaUsage }],
});
