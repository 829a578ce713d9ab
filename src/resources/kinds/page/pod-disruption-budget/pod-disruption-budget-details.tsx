/*
 * Declares the details of a pod disruption budget, with the number of disruptions allowed right
 * now placed first.
 */
import { PodDisruptionBudget } from "#kube/kinds/pod-disruption-budget/pod-disruption-budget.ts";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toConditions } from "#resources/details/page/values.tsx";

/**
 * The dash replaces only null and undefined, so a real 0 still shows as 0. A budget sets either
 * Min Available or Max Unavailable, not both, so one of the two rows normally has the dash.
 */
export const podDisruptionBudgetDetailsInjectable = getKindDetails(PodDisruptionBudget, {
  firstRows: [["Allowed Disruptions", ({ object }) => object.status?.disruptionsAllowed]],
  rows: [
    ["Selector", ({ object }) => formatSelector(object.spec.selector)],
    ["Min Available", ({ object }) => object.getMinAvailable() ?? "—"],
    ["Max Unavailable", ({ object }) => object.getMaxUnavailable() ?? "—"],
    ["Current Healthy", ({ object }) => object.getCurrentHealthy() ?? "—"],
    ["Desired Healthy", ({ object }) => object.getDesiredHealthy() ?? "—"],
    ["Conditions", ({ object }) => toConditions(object.status?.conditions)],
  ],
});
