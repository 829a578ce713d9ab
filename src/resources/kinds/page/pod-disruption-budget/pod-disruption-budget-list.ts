/*
 * Declares the list of pod disruption budgets from its table kind, class and store, with columns
 * that compare what each budget demands with the current state.
 */
import {
  PodDisruptionBudget,
  podDisruptionBudgetStoreInjectionToken,
} from "#kube/kinds/pod-disruption-budget/pod-disruption-budget.ts";
import { podDisruptionBudgetsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * Allowed Disruptions is read from the status, which is missing until the budget has been
 * processed; the cell's value is then undefined, not 0.
 */
export const podDisruptionBudgetBunch = getKindList({
  id: podDisruptionBudgetsTableKind,
  kindClass: PodDisruptionBudget,
  storeInjectionToken: podDisruptionBudgetStoreInjectionToken,
  columns: [
    ["Min Available", 120, (budget) => budget.getMinAvailable()],
    ["Max Unavailable", 130, (budget) => budget.getMaxUnavailable()],
    ["Allowed Disruptions", 165, (budget) => budget.status?.disruptionsAllowed],
    ["Current Healthy", 140, (budget) => budget.getCurrentHealthy()],
    ["Desired Healthy", 140, (budget) => budget.getDesiredHealthy()],
  ],
});

/**
 * Table id and kind are the same value.
 */
export const podDisruptionBudgetTableId = podDisruptionBudgetBunch.kind;
export const podDisruptionBudgetColumnInjectionToken =
  podDisruptionBudgetBunch.contributables.columnInjectionToken;
