/*
 * Registers the list and the details page for resource quotas, both built from the same kind
 * bunch. The list takes its figures from the quota's status, while the details read the scopes and
 * the scope selector from its spec and leave the usage to a section of its own.
 */
import { resourceQuotaKindBunch } from "#kube/kinds/resource-quota/resource-quota.ts";
import { openAddQuotaDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { resourceQuotaScopeSelectorTableComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { toBadges } from "#resources/details/page/values.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { QuotaUsage } from "./quota-usage.tsx";

/**
 * A quota with hard pods "10" and used pods "3" reads "pods: 3/10". A resource missing from `used`
 * counts as 0, and a quota without a status gives no lines.
 */
export const resourceQuotaBunch = getKindList(resourceQuotaKindBunch, {
  newObject: { openDialog: (di, tab) => di.inject(openAddQuotaDialogInjectionToken)(tab) },
  columns: [
    [
      "Request and Limit",
      400,
      (quota) =>
        Object.entries(quota.status?.hard ?? {}).map(
          ([name, hard]) => `${name}: ${quota.status?.used?.[name] ?? 0}/${hard}`,
        ),
    ],
  ],
});

/**
 * Both names taken from `kind` hold the same value.
 */
export const {
  kind: resourceQuotaTableId,
  kind: resourceQuotasTableKind,
  columnInjectionToken: resourceQuotaColumnInjectionToken,
  showTabBunch: showResourceQuotasTabBunch,
  showTabInjectionToken: showResourceQuotasTabInjectionToken,
  navigationTargetKind: resourceQuotasNavigationTargetKind,
  navigateToInjectionToken: navigateToResourceQuotasInjectionToken,
} = resourceQuotaBunch;

/**
 * An expression with the operator In and the values a and b ends in "In a, b". Without values the
 * join gives an empty text, which the filter drops, so no space trails.
 */
const ScopeSelector = replaceable(
  resourceQuotaScopeSelectorTableComponentInjectionToken,
  ({ object }) =>
    toBadges(
      object.spec.scopeSelector?.matchExpressions?.map(({ scopeName, operator, values = [] }) =>
        [scopeName, operator, values.join(", ")].filter(Boolean).join(" "),
      ),
    ),
);

/**
 * `Boolean` matters for an empty list of expressions: React would print a bare 0 but prints
 * nothing for false.
 */
export const resourceQuotaDetailsInjectable = getKindDetails(resourceQuotaKindBunch, {
  rows: [
    ["Scopes", ({ object }) => object.spec.scopes],
    [
      "Scope Selector",
      (props) =>
        Boolean(props.object.spec.scopeSelector?.matchExpressions?.length) && (
          <ScopeSelector {...props} />
        ),
    ],
  ],
  sections: [{ title: "Quotas", orderNumber: 10, Component: QuotaUsage }],
});
