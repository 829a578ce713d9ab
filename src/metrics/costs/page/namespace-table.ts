/*
 * Turns the cost figures of a cluster into a list with a row per namespace, and describes the
 * columns of that list. The rows come from the same figures as the dashboard, so shared idle costs
 * are already in them, and the idle row is then gone. Two helpers build the number columns, which
 * show formatted text but sort by the number behind it.
 */
import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import { kubeListScopeLifecycle } from "#resources/lists/page/kube-lists.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import type { NamespaceCost } from "../contracts.ts";
import { formatEfficiency, formatMoney } from "../formats.ts";
import { costFiguresInjectable } from "./figures.ts";

/** The list of what each namespace costs. */
export const namespaceCostsBunch = getItemListBunch<NamespaceCost, ClusterTab>({
  id: "namespace-costs",
  // Figures that are still loading and figures that failed both give an empty list. Telling the
  // two apart is left to whoever reads the result itself.
  items: (di, { clusterId }) => {
    const { value } = di.inject(costFiguresInjectable, clusterId);

    return computed(() => {
      const figures = value.get();

      return figures?.isOk ? figures.value.allocation.namespaces : [];
    });
  },
  // Names the row by the raw namespace, not by the shown name, so the wording for idle capacity
  // can change without changing the row's identity.
  getRowId: ({ namespace }) => namespace,
  lifecycle: kubeListScopeLifecycle,
});

const moneyColumn = (
  id: string,
  header: string,
  read: (cost: NamespaceCost) => number,
): ListColumn<NamespaceCost> => ({
  id,
  header,
  size: 90,
  // Formatting is for the eye only: as texts, 10 would sort before 9.
  content: (cost) => formatMoney(read(cost)),
  rawContent: read,
  sortingCallback: read,
});

const efficiencyColumn = (
  id: string,
  header: string,
  read: (cost: NamespaceCost) => number | undefined,
): ListColumn<NamespaceCost> => ({
  id,
  header,
  size: 130,
  // Efficiency says nothing about capacity that nobody uses, so the idle row stays blank here.
  content: (cost) => (cost.isIdle ? "" : formatEfficiency(read(cost))),
  rawContent: read,
  sortingCallback: read,
});

/**
 * Serves as content, raw content and sorting key, so the idle row sorts under "Idle capacity".
 */
const getName = ({ namespace, isIdle }: NamespaceCost) => (isIdle ? "Idle capacity" : namespace);

export const namespaceCostsColumns = getInjectable({
  id: "namespace-costs-columns",
  injectionToken: namespaceCostsBunch.contributables.columnsInjectionToken,
  // Order numbers follow from the position in the array: Namespace gets 10, Total 20 and Memory
  // Efficiency 80. Moving an entry moves its column.
  instantiate: () =>
    [
      {
        id: "namespace",
        header: "Namespace",
        size: 200,
        content: getName,
        rawContent: getName,
        sortingCallback: getName,
      },
      moneyColumn("total", "Total", ({ totalCost }) => totalCost),
      moneyColumn("cpu", "CPU", ({ cpuCost }) => cpuCost),
      moneyColumn("memory", "Memory", ({ ramCost }) => ramCost),
      moneyColumn("storage", "Storage", ({ pvCost }) => pvCost),
      moneyColumn("network", "Network", ({ networkCost }) => networkCost),
      efficiencyColumn("cpu-efficiency", "CPU Efficiency", ({ cpuEfficiency }) => cpuEfficiency),
      efficiencyColumn(
        "memory-efficiency",
        "Memory Efficiency",
        ({ ramEfficiency }) => ramEfficiency,
      ),
    ].map((column, index) => ({ ...column, orderNumber: 10 * (index + 1) })),
});
