/*
 * Joins the list page and the details of cluster roles, both built on the same kind bunch. The
 * list adds no columns and opens a dialog for new roles; the details show the rules and the
 * aggregation selectors.
 */
import { clusterRoleKindBunch } from "#kube/kinds/cluster-role/cluster-role.ts";
import { openAddClusterRoleDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import { rulesSection } from "#resources/details/access/page/policy-rules.tsx";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines } from "#resources/details/page/values.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const clusterRoleBunch = getKindList(clusterRoleKindBunch, {
  newObject: { openDialog: (di, tab) => di.inject(openAddClusterRoleDialogInjectionToken)(tab) },
  columns: [],
});

/**
 * These names come from one bunch, and the first two are the same value.
 */
export const {
  kind: clusterRoleTableId,
  kind: clusterRolesTableKind,
  columnInjectionToken: clusterRoleColumnInjectionToken,
  showTabBunch: showClusterRolesTabBunch,
  showTabInjectionToken: showClusterRolesTabInjectionToken,
  navigationTargetKind: clusterRolesNavigationTargetKind,
  navigateToInjectionToken: navigateToClusterRolesInjectionToken,
} = clusterRoleBunch;

/**
 * Each step to the selectors is optional, as a role that aggregates nothing has no aggregation
 * rule.
 */
export const clusterRoleDetailsInjectable = getKindDetails(clusterRoleKindBunch, {
  rows: [
    [
      "Aggregates",
      ({ object }) =>
        toLines(object.aggregationRule?.clusterRoleSelectors?.map((each) => formatSelector(each))),
    ],
  ],
  sections: [rulesSection],
});
