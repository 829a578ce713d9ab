/*
 * Sets up the details of a cluster role: its rules as a section, and a row with the label
 * selectors of the roles it aggregates. Without an aggregation rule, toLines gets undefined.
 */
import { ClusterRole } from "#kube/kinds/cluster-role/cluster-role.ts";
import { rulesSection } from "#resources/details/access/page/policy-rules.tsx";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines } from "#resources/details/page/values.tsx";

export const clusterRoleDetailsInjectable = getKindDetails(ClusterRole, {
  rows: [
    [
      "Aggregates",
      ({ object }) =>
        toLines(object.aggregationRule?.clusterRoleSelectors?.map((each) => formatSelector(each))),
    ],
  ],
  sections: [rulesSection],
});
