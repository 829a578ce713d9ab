/*
 * Computes from observed usage and capacity what each namespace costs and what is left idle. It
 * goes through the buckets of time one by one, bills the usage first and then takes what was
 * billed on a node from that node's capacity. Tallies for the namespaces and the cluster grow
 * across the buckets and become the allocation, while each bucket also yields its own entry in the
 * trend. Storage and network aren't estimated and stay 0.
 */
import { sumBy } from "es-toolkit";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import {
  type CostAllocation,
  type CostTrend,
  idleNamespaceName,
  type NamespaceCost,
} from "./contracts.ts";
import type { AllocationObservations, CapacityRow } from "./observations.ts";

export const bytesOfGib = 1_024 ** 3;

/** The rates of a node that the estimate needs. */
export type NodeRates = { readonly cpuPerCoreHour: number; readonly ramPerGibHour: number };

const newTally = () => ({
  cpuCost: 0,
  ramCost: 0,
  cpuRequestedHours: 0,
  cpuUsedHours: 0,
  ramRequestedHours: 0,
  ramUsedHours: 0,
});

type Tally = ReturnType<typeof newTally>;

/**
 * Changes the first tally in place and leaves the addition as it is.
 */
const addTo = (tally: Tally, addition: Tally) => {
  for (const name of Object.keys(tally) as (keyof Tally)[]) {
    tally[name] += addition[name];
  }
};

/**
 * Without requests there is nothing to compare with, which is not the same as an efficiency of 0.
 */
const ratio = (used: number, requested: number) => (requested === 0 ? undefined : used / requested);

/** The efficiencies of what something costs, the costlier one counting more. */
const weighted = (parts: readonly (readonly [efficiency: number | undefined, cost: number])[]) => {
  // Parts without an efficiency drop out together with their cost, so they don't pull the result
  // down. An efficiency of 0.5 at a cost of 3 and one of 0.1 at a cost of 1 give (1.5 + 0.1) / 4 =
  // 0.4. If the known parts cost nothing, the first of them is taken, to avoid dividing by zero.
  const known = parts.filter((part): part is [number, number] => part[0] !== undefined);
  const weight = sumBy(known, ([, cost]) => cost);

  return weight > 0
    ? sumBy(known, ([efficiency, cost]) => (efficiency * cost) / weight)
    : known[0]?.[0];
};

const toNamespaceCost = (namespace: string, tally: Tally): NamespaceCost => {
  const { cpuCost, ramCost } = tally;
  const cpuEfficiency = ratio(tally.cpuUsedHours, tally.cpuRequestedHours);
  const ramEfficiency = ratio(tally.ramUsedHours, tally.ramRequestedHours);

  return {
    namespace,
    cpuCost,
    ramCost,
    pvCost: 0,
    networkCost: 0,
    totalCost: cpuCost + ramCost,
    efficiency: weighted([
      [cpuEfficiency, cpuCost],
      [ramEfficiency, ramCost],
    ]),
    cpuEfficiency,
    ramEfficiency,
  };
};

const byTotalCost = (one: NamespaceCost, other: NamespaceCost) => other.totalCost - one.totalCost;

/** Prices what namespaces have taken, and what nobody has. Each is billed for what it requests or uses, if that is more. */
export const estimateAllocation = (
  { window, step, buckets }: AllocationObservations,
  getRates: (node: string, capacity: CapacityRow | undefined) => NodeRates,
): { readonly allocation: CostAllocation; readonly trend: CostTrend } => {
  const tallies = new Map<string, Tally>();
  const ofCluster = newTally();
  // Outlives the single bucket: a node is priced once, with its capacity in the bucket where it
  // first appears, and keeps these rates even if its capacity changes later.
  const ratesByNode = new Map<string, NodeRates>();
  let idleCpuCost = 0;
  let idleRamCost = 0;

  const trend = buckets.map(({ startedAt, hours, usage, capacity }) => {
    const capacityByNode = new Map(capacity.map((row) => [row.node, row]));
    const ratesOf = (node: string) =>
      getOrInsertWith(ratesByNode, node, () => getRates(node, capacityByNode.get(node)));

    // Cores and bytes billed on each node, for this bucket only. They are amounts and not yet
    // multiplied by the hours, so that they compare with the capacity below.
    const billed = new Map<string, { cpu: number; ram: number }>();
    const billedOf = (node: string) => getOrInsertWith(billed, node, () => ({ cpu: 0, ram: 0 }));
    const costByNamespace: Record<string, number> = {};

    for (const { namespace, node, cpuRequested, cpuUsed, ramRequested, ramUsed } of usage) {
      const rates = ratesOf(node);
      // The larger one is taken for each row, before anything is summed up. One namespace using
      // less than it requests doesn't make up for another that uses more.
      const cpu = Math.max(cpuRequested, cpuUsed);
      const ram = Math.max(ramRequested, ramUsed);

      const addition = {
        cpuCost: cpu * rates.cpuPerCoreHour * hours,
        ramCost: (ram / bytesOfGib) * rates.ramPerGibHour * hours,
        cpuRequestedHours: cpuRequested * hours,
        cpuUsedHours: cpuUsed * hours,
        ramRequestedHours: ramRequested * hours,
        ramUsedHours: ramUsed * hours,
      };

      addTo(getOrInsertWith(tallies, namespace, newTally), addition);
      addTo(ofCluster, addition);
      // A namespace has a row for each node it runs on, so its costs are added up here.
      costByNamespace[namespace] =
        (costByNamespace[namespace] ?? 0) + addition.cpuCost + addition.ramCost;
      billedOf(node).cpu += cpu;
      billedOf(node).ram += ram;
    }

    let idleCost = 0;

    for (const { node, cpuCores, ramBytes, presence } of capacity) {
      const rates = ratesOf(node);
      // A node counts for the part of the time it was there: 4 cores at a presence of 0.75 are 3,
      // and with 2 billed 1 is idle. The lower limit of 0 keeps a node with more billed than it
      // has from reducing the idle cost of the others.
      const idleCores = Math.max(0, cpuCores * presence - billedOf(node).cpu);
      const idleBytes = Math.max(0, ramBytes * presence - billedOf(node).ram);
      const cpuCost = idleCores * rates.cpuPerCoreHour * hours;
      const ramCost = (idleBytes / bytesOfGib) * rates.ramPerGibHour * hours;

      idleCpuCost += cpuCost;
      idleRamCost += ramCost;
      idleCost += cpuCost + ramCost;
    }

    // The bucket has no idle entry if nothing was idle, and the allocation below does the same.
    if (idleCost > 0) {
      costByNamespace[idleNamespaceName] = idleCost;
    }

    return { startedAt, costByNamespace };
  });

  const namespaces = [...tallies]
    .map(([namespace, tally]) => toNamespaceCost(namespace, tally))
    .toSorted(byTotalCost);
  const idleCost = idleCpuCost + idleRamCost;
  const idle: NamespaceCost = {
    namespace: idleNamespaceName,
    cpuCost: idleCpuCost,
    ramCost: idleRamCost,
    pvCost: 0,
    networkCost: 0,
    totalCost: idleCost,
    isIdle: true,
  };

  // The ratio of the sums, not the mean of the namespaces' ratios, so large namespaces count for
  // more. It leaves idle capacity out.
  const cpu = ratio(ofCluster.cpuUsedHours, ofCluster.cpuRequestedHours);
  const ram = ratio(ofCluster.ramUsedHours, ofCluster.ramRequestedHours);

  // The total includes the idle cost, and the idle entry is sorted in among the namespaces by its
  // cost. The efficiency is left out altogether if neither cores nor memory were requested.
  return {
    allocation: {
      window,
      currency: "USD",
      totalCost: sumBy(namespaces, ({ totalCost }) => totalCost) + idleCost,
      namespaces: (idleCost > 0 ? [...namespaces, idle] : namespaces).toSorted(byTotalCost),
      ...((cpu !== undefined || ram !== undefined) && { efficiency: { cpu, ram } }),
    },
    trend: { window, step, buckets: trend },
  };
};
