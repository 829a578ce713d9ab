/*
 * Spreads the cost of idle capacity over the namespaces in proportion to their own cost, for a
 * single allocation and for the buckets of a trend.
 */
import { mapValues, omit, sum, sumBy } from "es-toolkit";
import { type CostAllocation, type CostTrend, idleNamespaceName } from "./contracts.ts";

/** Adds what is idle to the namespaces, to each by its part of the rest. */
export const shareIdle = (allocation: CostAllocation): CostAllocation => {
  const idle = allocation.namespaces.find(({ namespace }) => namespace === idleNamespaceName);
  const used = allocation.namespaces.filter((each) => each !== idle);
  const usedCost = sumBy(used, ({ totalCost }) => totalCost);

  // With nothing used there is no proportion to share by, and dividing would give NaN. The idle
  // entry then stays visible.
  if (!idle || usedCost === 0) {
    return allocation;
  }

  return {
    ...allocation,
    namespaces: used.map((cost) => {
      // With 30 idle and namespaces at 60 and 30, the shares are 2/3 and 1/3, giving 80 and 40.
      // The sum stays 120.
      const share = cost.totalCost / usedCost;

      return {
        ...cost,
        cpuCost: cost.cpuCost + idle.cpuCost * share,
        ramCost: cost.ramCost + idle.ramCost * share,
        totalCost: cost.totalCost + idle.totalCost * share,
      };
    }),
  };
};

/** The same for each step of a trend. */
export const shareIdleOfTrend = (trend: CostTrend): CostTrend => ({
  ...trend,
  buckets: trend.buckets.map((bucket) => {
    // A bucket without idle costs gets a factor of 1. With 30 idle and 90 used, it is 4/3.
    const idleCost = bucket.costByNamespace[idleNamespaceName] ?? 0;
    const used = omit(bucket.costByNamespace, [idleNamespaceName]);
    const usedCost = sum(Object.values(used));

    return usedCost === 0
      ? bucket
      : { ...bucket, costByNamespace: mapValues(used, (cost) => cost * (1 + idleCost / usedCost)) };
  }),
});
