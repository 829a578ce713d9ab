/*
 * Builds the allocation query for OpenCost and turns the answers into the allocation and the trend
 * that the app works with. The query either accumulates the window into one entry, which
 * readAllocation takes from the front of the data, or asks for steps, which readTrend makes into
 * buckets. The choice made for the query must therefore fit the reader that gets the answer.
 */
import { sumBy } from "es-toolkit";
import {
  type CostAllocation,
  type CostTrend,
  type CostWindow,
  idleNamespaceName,
  type NamespaceCost,
  trendStepForWindow,
} from "./contracts.ts";

/** What OpenCost tells of a namespace. Kubecost speaks as it does. */
type Allocation = {
  readonly name: string;
  readonly start: string;
  readonly cpuCost: number;
  readonly gpuCost?: number;
  readonly ramCost: number;
  readonly pvCost: number;
  readonly networkCost: number;
  readonly totalCost: number;
  readonly cpuEfficiency?: number;
  readonly ramEfficiency?: number;
  readonly totalEfficiency?: number;
};

/** The allocations by the names of their namespaces, for each step of the window. */
export type AllocationAnswer = {
  readonly data: readonly (Readonly<Record<string, Allocation>> | null)[];
};

/**
 * Spreading false adds nothing, so the step is sent for a trend alone.
 */
export const getAllocationQuery = (window: CostWindow, isTrend: boolean): string =>
  String(
    new URLSearchParams({
      window,
      aggregate: "namespace",
      includeIdle: "true",
      accumulate: String(!isTrend),
      ...(isTrend && { step: trendStepForWindow[window] }),
    }),
  );

const toNamespaceCost = (allocation: Allocation): NamespaceCost => {
  // GPU cost may be absent and is counted with the CPU cost, so the parts shown still account for
  // it.
  const { name, cpuCost, gpuCost = 0, ramCost, pvCost, networkCost, totalCost } = allocation;
  // Idle cost belongs to no workload and gets no efficiencies, which also keeps it out of the
  // averages below.
  const isIdle = name === idleNamespaceName;

  return {
    namespace: name,
    cpuCost: cpuCost + gpuCost,
    ramCost,
    pvCost,
    networkCost,
    totalCost,
    ...(isIdle
      ? { isIdle }
      : {
          efficiency: allocation.totalEfficiency,
          cpuEfficiency: allocation.cpuEfficiency,
          ramEfficiency: allocation.ramEfficiency,
        }),
  };
};

/** Of all namespaces, the costly ones counting more. */
const getEfficiency = (
  costs: readonly NamespaceCost[],
  cost: "cpuCost" | "ramCost",
  efficiency: "cpuEfficiency" | "ramEfficiency",
) => {
  // What has no known efficiency or no cost is left out of the weight too, so it does not pull the
  // average down.
  const known = costs.filter((each) => each[efficiency] !== undefined && each[cost] > 0);
  const weight = sumBy(known, (each) => each[cost]);

  // Costs of 30 and 10 with efficiencies of 0.5 and 0.1 give 0.375 + 0.025 = 0.4. Without any
  // weight the efficiency is unknown, not 0.
  return weight > 0
    ? sumBy(known, (each) => ((each[efficiency] ?? 0) * each[cost]) / weight)
    : undefined;
};

export const readAllocation = ({ data }: AllocationAnswer, window: CostWindow): CostAllocation => {
  // An empty or null first entry gives no namespaces and a total of 0. Idle cost is among the
  // namespaces, and so in the total.
  const namespaces = Object.values(data[0] ?? {})
    .map(toNamespaceCost)
    .toSorted((one, other) => other.totalCost - one.totalCost);

  return {
    window,
    currency: "USD",
    totalCost: sumBy(namespaces, ({ totalCost }) => totalCost),
    namespaces,
    efficiency: {
      cpu: getEfficiency(namespaces, "cpuCost", "cpuEfficiency"),
      ram: getEfficiency(namespaces, "ramCost", "ramEfficiency"),
    },
  };
};

export const readTrend = ({ data }: AllocationAnswer, window: CostWindow): CostTrend => ({
  window,
  step: trendStepForWindow[window],
  buckets: data.flatMap((step) => {
    const allocations = Object.values(step ?? {});

    // The start is read from the first allocation, so a step without any yields no bucket, and a
    // trend can have fewer buckets than the window has steps.
    return allocations[0]
      ? [
          {
            startedAt: Date.parse(allocations[0].start),
            costByNamespace: Object.fromEntries(
              allocations.map(({ name, totalCost }) => [name, totalCost]),
            ),
          },
        ]
      : [];
  }),
});
