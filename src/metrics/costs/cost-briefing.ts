/*
 * Turns an allocation of costs into a Markdown text that can be read without knowing the cluster.
 * The figures are split into idle capacity and used namespaces, then laid out as blocks: a
 * summary, a table of namespaces, a table of node types if there are any, and a closing hint. The
 * window and the provider's id are returned beside the text, so that its origin stays known.
 */
import {
  type CostAllocation,
  type CostProvider,
  type CostWindow,
  idleNamespaceName,
} from "./contracts.ts";
import { formatEfficiency, formatMoney, windowDescriptions } from "./formats.ts";
import { hoursOfMonth, type RateRow } from "./rates-ledger.ts";

export type CostBriefing = {
  /** In Markdown. */
  readonly text: string;
  readonly window: CostWindow;
  /** The id of the provider. */
  readonly source: string;
};

/**
 * Namespaces beyond this number are left out of the table, and its heading then tells how many
 * there are. The total still includes them.
 */
const mostNamespaces = 20;

/**
 * The second row is a placeholder with as many cells as there are headers, and becomes the line
 * that Markdown needs below them. Headers A and B give "| A | B |" and then "|---|---|".
 */
const toTable = (headers: readonly string[], rows: readonly (readonly string[])[]) =>
  [headers, headers.map(() => ""), ...rows].map((cells, index) =>
    index === 1 ? `|${cells.map(() => "---").join("|")}|` : `| ${cells.join(" | ")} |`,
  );

const describeFigures = (
  { figures, displayName }: Pick<CostProvider, "figures" | "displayName">,
  { window, currency }: CostAllocation,
) => {
  const time = `over the last ${windowDescriptions[window]}, in ${currency}`;

  return figures.kind === "measured"
    ? `Measured by ${displayName} ${time}.`
    : `Estimated by Ostrel ${time}, ${figures.qualifier}. ${figures.explanation}`;
};

/** Tells somebody who knows nothing of the cluster what it costs. */
export const toCostBriefing = ({
  allocation,
  provider,
  nodeTypes = [],
}: {
  readonly allocation: CostAllocation;
  readonly provider: Pick<CostProvider, "id" | "displayName" | "figures">;
  readonly nodeTypes?: readonly RateRow[];
}): CostBriefing => {
  const { window, currency, totalCost, namespaces, efficiency } = allocation;
  const money = (amount: number) => formatMoney(amount, currency);
  const idle = namespaces.find(({ namespace }) => namespace === idleNamespaceName);
  // Leaves out the very entry found above, and nothing if there was none. The sorting works on a
  // copy, so the caller's allocation keeps its order.
  const used = namespaces
    .filter((each) => each !== idle)
    .toSorted((one, other) => other.totalCost - one.totalCost);
  const shown = used.slice(0, mostNamespaces);

  // Guards against dividing by a total of zero. With 4.5 idle of 9 in total it reads 50%.
  const idleShare =
    idle && totalCost > 0
      ? ` (${Math.round((idle.totalCost / totalCost) * 100)}% of the total)`
      : "";

  const blocks = [
    [
      "# Cost briefing for this cluster",
      "",
      describeFigures(provider, allocation),
      "",
      `- Total: ${money(totalCost)}`,
      `- Idle capacity, paid for but requested by nothing: ${idle ? `${money(idle.totalCost)}${idleShare}` : "not reported"}`,
      `- Cluster efficiency, usage against requests, averaged over the window: CPU ${formatEfficiency(efficiency?.cpu)}, memory ${formatEfficiency(efficiency?.ram)}`,
    ],
    [
      shown.length < used.length
        ? `## Cost by namespace, the ${shown.length} costliest of ${used.length}`
        : "## Cost by namespace, costliest first",
      "",
      ...toTable(
        [
          "Namespace",
          "Total",
          "CPU",
          "Memory",
          "Storage",
          "Network",
          "CPU efficiency",
          "Memory efficiency",
        ],
        shown.map((cost) => [
          cost.namespace,
          ...[cost.totalCost, cost.cpuCost, cost.ramCost, cost.pvCost, cost.networkCost].map(money),
          formatEfficiency(cost.cpuEfficiency),
          formatEfficiency(cost.ramEfficiency),
        ]),
      ),
    ],
    ...(nodeTypes.length > 0
      ? [
          [
            "## Node types, at the rates the estimate prices them",
            "",
            ...toTable(
              ["Type", "Nodes", "vCPU each", "GiB each", "Per node-hour", "Per month, all nodes"],
              nodeTypes.map(({ label, detail, count, cpuCores, ramGib, hourly }) => [
                [label, detail].filter(Boolean).join(", "),
                String(count),
                String(cpuCores),
                String(ramGib),
                money(hourly),
                money(hourly * count * hoursOfMonth),
              ]),
            ),
          ],
        ]
      : []),
    [
      "Low efficiency means that more is requested than used: requests can be lowered. Much idle capacity means that nodes can be fewer or smaller.",
    ],
  ];

  // The empty line between blocks keeps a heading or a paragraph from running into the table
  // before it.
  return {
    text: blocks.map((lines) => lines.join("\n")).join("\n\n"),
    window,
    source: provider.id,
  };
};
