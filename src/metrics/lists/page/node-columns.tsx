/*
 * Builds the CPU, memory and disk columns of the node list from one table of descriptions. Each
 * column injects the latest usage of its cluster and looks nodes up in it. The cell shows the
 * share of the capacity, while raw content and sorting use the plain usage figure. Cells are
 * observers, so they redraw when a new answer arrives.
 */
import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { bytesToUnits, formatCores } from "#core/utilities/texts/quantities.ts";
import type { Node } from "#kube/kinds/node/node.ts";
import { nodeColumnInjectionToken } from "#resources/kinds/page/node/node.tsx";
import { kubeListScopeLifecycle } from "#resources/lists/page/kube-lists.ts";
import { LineProgress } from "#ui/components/indicators/line-progress.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { latestNodeUsageInjectable } from "./latest-node-usage.ts";

type Points = Readonly<Record<string, number>>;

const columns = [
  {
    id: "cpu",
    header: "CPU",
    color: "#3d90ce",
    format: formatCores,
    getUsage: ({ cpuUsage }: Points) => cpuUsage,
    getCapacity: (_: Points, node: Node) => node.getCpuCapacity(),
  },
  {
    id: "memory",
    header: "Memory",
    color: "#c93dce",
    format: (bytes: number) => bytesToUnits(bytes),
    getUsage: ({ memoryUsage }: Points) => memoryUsage,
    getCapacity: (_: Points, node: Node) => node.getMemoryCapacity(),
  },
  {
    id: "disk",
    header: "Disk",
    color: "#ffc63d",
    format: (bytes: number) => bytesToUnits(bytes),
    getUsage: ({ fsUsage }: Points) => fsUsage,
    // The size of the disk comes from the metrics, whereas CPU and memory capacity come from the
    // node object. This column therefore needs both figures in the answer.
    getCapacity: ({ fsSize }: Points) => fsSize,
  },
] as const;

type Column = (typeof columns)[number];

const Usage = observer(
  ({
    node,
    getPoints,
    column: { header, color, format, getUsage, getCapacity },
  }: {
    readonly node: Node;
    readonly getPoints: (node: Node) => Points;
    readonly column: Column;
  }) => {
    // The points are read inside the observer, which ties the cell to the shared usage value. Read
    // outside and passed in, they would not update it.
    const points = getPoints(node);
    const usage = getUsage(points);
    const capacity = getCapacity(points, node);

    // Nothing is drawn unless both figures are known. A usage of 1.5 cores out of 4 is 37.5
    // percent and shows as 38%.
    return (
      usage !== undefined &&
      capacity !== undefined && (
        <Div
          $flex={{ verticalAlign: "center", gap: "xs" }}
          $tooltip={`${header}: ${format(usage)} of ${format(capacity)}`}
        >
          <LineProgress value={usage} max={capacity} $flexChild $style={{ color }} />
          <Span $flexChild="fixed">{Math.round((usage / capacity) * 100)}%</Span>
        </Div>
      )
    );
  },
);

/**
 * The position in the table gives the order numbers 21, 22 and 23, so moving an entry there moves
 * its column in the list.
 */
export const nodeUsageColumns = getInjectableBunch(
  columns.map((column, index) =>
    getInjectable({
      id: `node-${column.id}-usage-column`,
      injectionToken: nodeColumnInjectionToken,
      lifecycle: kubeListScopeLifecycle,
      instantiate: (di, { clusterId }) => {
        const getPoints = di.inject(latestNodeUsageInjectable, clusterId);
        const read = (node: Node) => column.getUsage(getPoints(node));

        return {
          id: column.id,
          header: column.header,
          // Behind the status.
          orderNumber: 21 + index,
          size: 110,
          content: (node: Node) => <Usage node={node} getPoints={getPoints} column={column} />,
          rawContent: read,
          sortingCallback: read,
        };
      },
    }),
  ),
);
