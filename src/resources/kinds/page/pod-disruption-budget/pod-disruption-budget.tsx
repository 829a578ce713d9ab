/*
 * Holds the list and the details of pod disruption budgets, both built from one kind bunch. They
 * read the same figures through the same methods, but the details also show the selector and the
 * conditions, and mark absent figures with a dash.
 */
import { podDisruptionBudgetKindBunch } from "#kube/kinds/pod-disruption-budget/pod-disruption-budget.ts";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toConditions } from "#resources/details/page/values.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * Values go to the columns as they are, so an absent one stays undefined here and gets no dash.
 */
export const podDisruptionBudgetBunch = getKindList(podDisruptionBudgetKindBunch, {
  columns: [
    ["Min Available", 120, (budget) => budget.getMinAvailable()],
    ["Max Unavailable", 130, (budget) => budget.getMaxUnavailable()],
    ["Allowed Disruptions", 165, (budget) => budget.status?.disruptionsAllowed],
    ["Current Healthy", 140, (budget) => budget.getCurrentHealthy()],
    ["Desired Healthy", 140, (budget) => budget.getDesiredHealthy()],
  ],
});

/**
 * Taking kind twice gives the table id and the table kind one shared value.
 */
export const {
  kind: podDisruptionBudgetTableId,
  kind: podDisruptionBudgetsTableKind,
  columnInjectionToken: podDisruptionBudgetColumnInjectionToken,
  showTabBunch: showPodDisruptionBudgetsTabBunch,
  showTabInjectionToken: showPodDisruptionBudgetsTabInjectionToken,
  navigationTargetKind: podDisruptionBudgetsNavigationTargetKind,
  navigateToInjectionToken: navigateToPodDisruptionBudgetsInjectionToken,
} = podDisruptionBudgetBunch;

/**
 * With minAvailable: 2 and no maxUnavailable, the rows show 2 and a dash. A figure of 0 is kept,
 * as ?? only replaces null and undefined. Allowed Disruptions has no such fallback and is
 * undefined until there is a status.
 */
export const podDisruptionBudgetDetailsInjectable = getKindDetails(podDisruptionBudgetKindBunch, {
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
