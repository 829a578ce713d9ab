import {
  PodDisruptionBudget,
  podDisruptionBudgetStoreInjectionToken,
} from "#kube/kinds/pod-disruption-budget/pod-disruption-budget.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const podDisruptionBudgetBunch = getKindList({
  id: "pod-disruption-budgets",
  kindClass: PodDisruptionBudget,
  storeInjectionToken: podDisruptionBudgetStoreInjectionToken,
  columns: [
    ["Min available", 120, (budget) => budget.getMinAvailable()],
    ["Max unavailable", 130, (budget) => budget.getMaxUnavailable()],
    ["Allowed disruptions", 150, (budget) => budget.status?.disruptionsAllowed],
    ["Current healthy", 120, (budget) => budget.getCurrentHealthy()],
    ["Desired healthy", 120, (budget) => budget.getDesiredHealthy()],
  ],
});

export const podDisruptionBudgetTableId = podDisruptionBudgetBunch.kind;
export const podDisruptionBudgetColumnInjectionToken =
  podDisruptionBudgetBunch.contributables.columnInjectionToken;
