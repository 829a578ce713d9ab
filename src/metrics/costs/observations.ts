/*
 * Reshapes Prometheus series into time buckets with usage by namespace and node, and capacity by
 * node. Series are indexed by labels and time first, then read at the times of the range, where an
 * absent value counts as 0 and rows without any usage or size are dropped. The bucketing takes
 * rates as they are, so those that began within a step have to go through toRatesWhileMeasured
 * before.
 */
import type { PrometheusSeries, QueriedRange } from "#metrics/resource-metrics/contracts.ts";
import type { CostWindow, TrendStep } from "./contracts.ts";

export const secondsOfHour = 3_600;

/** The usage of a node by a namespace in a bucket: cores and bytes. */
type UsageRow = {
  readonly namespace: string;
  readonly node: string;
  readonly cpuRequested: number;
  readonly cpuUsed: number;
  readonly ramRequested: number;
  readonly ramUsed: number;
};

export type CapacityRow = {
  readonly node: string;
  readonly cpuCores: number;
  readonly ramBytes: number;
  /** For which part of the time the node was there. */
  readonly presence: number;
};

export type AllocationObservations = {
  readonly window: CostWindow;
  readonly step: TrendStep;
  readonly buckets: readonly {
    /** In milliseconds since the epoch. */
    readonly startedAt: number;
    /** For how long there is data. */
    readonly hours: number;
    readonly usage: readonly UsageRow[];
    readonly capacity: readonly CapacityRow[];
  }[];
};

export type UsageSeries = Readonly<
  Record<
    | "cpuRequests"
    | "cpuUsage"
    | "ramRequests"
    | "ramUsage"
    | "cpuCapacity"
    | "ramCapacity"
    | "nodePresence",
    readonly PrometheusSeries[]
  >
>;

/** Prometheus takes a rate over a whole step, also where it has begun to measure in the midst of that. */
export const toRatesWhileMeasured = (
  rates: readonly PrometheusSeries[],
  step: number,
  measuringSince = Number.NEGATIVE_INFINITY,
): readonly PrometheusSeries[] =>
  rates.map(({ metric, values }) => ({
    metric,
    values: values.map(([time, value]) => {
      // The seconds of this step in which there was measuring. With a step of 3,600 and a
      // beginning 900 seconds before the time, a rate of 0.5 becomes 0.5 × 3,600 / 900 = 2.
      // Without a known beginning this is the whole step and the rate keeps its size; at or before
      // the beginning the value is passed on, which avoids dividing by 0.
      const measured = Math.min(step, time - measuringSince);

      return [time, measured > 0 ? String((Number(value) * step) / measured) : value];
    }),
  }));

type Index = ReadonlyMap<string, ReadonlyMap<number, number>>;

/** Finds the values of series by their labels and by time. */
const index = (list: readonly PrometheusSeries[], labels: readonly string[]): Index => {
  const found = new Map<string, Map<number, number>>();

  for (const { metric, values } of list) {
    // The order of the labels is part of the key, as toAllocationObservations splits it at the
    // line break again.
    const key = labels.map((label) => metric[label] ?? "").join("\n");
    // Series that differ in other labels alone end up in one map, where the later value for the
    // same time replaces the earlier.
    const byTime = found.get(key) ?? new Map<number, number>();
    found.set(key, byTime);

    for (const [time, text] of values) {
      const value = Number(text);

      // Values such as "NaN" are left out and so read as 0, instead of spoiling the sums made from
      // them.
      if (Number.isFinite(value)) {
        byTime.set(time, value);
      }
    }
  }

  return found;
};

/**
 * The time must match exactly, so the series have to be asked for with the same start and step as
 * the range given below.
 */
const at = (found: Index, key: string, time: number) => found.get(key)?.get(time) ?? 0;

/**
 * The union of keys keeps a namespace that has requests but no usage, or the reverse.
 */
const getKeys = (...indexes: readonly Index[]) => [
  ...new Set(indexes.flatMap((each) => [...each.keys()])),
];

/** Brings what Prometheus has measured into buckets of the same length. */
export const toAllocationObservations = ({
  window,
  step,
  range,
  series,
  dataSince = Number.NEGATIVE_INFINITY,
}: {
  readonly window: CostWindow;
  readonly step: TrendStep;
  readonly range: QueriedRange;
  readonly series: UsageSeries;
  /** In seconds: before it, nothing was measured. */
  readonly dataSince?: number | undefined;
}): AllocationObservations => {
  const byNamespace = ["namespace", "node"];
  const cpuRequests = index(series.cpuRequests, byNamespace);
  const cpuUsage = index(series.cpuUsage, byNamespace);
  const ramRequests = index(series.ramRequests, byNamespace);
  const ramUsage = index(series.ramUsage, byNamespace);
  const cpuCapacity = index(series.cpuCapacity, ["node"]);
  const ramCapacity = index(series.ramCapacity, ["node"]);

  const nodePresence = index(series.nodePresence, ["node"]);

  const usageKeys = getKeys(cpuRequests, cpuUsage, ramRequests, ramUsage);
  // Presence alone does not bring in a node, as without a size it has nothing to price.
  const nodes = getKeys(cpuCapacity, ramCapacity);
  const times: number[] = [];

  // The end is included, which fits the range of the provider: 24 points make 24 buckets.
  for (let time = range.start; time <= range.end; time += range.step) {
    times.push(time);
  }

  return {
    window,
    step,
    buckets: times.map((time) => {
      // A point stands for the step that ends at it, so the first bucket begins one step before
      // the range.
      const start = time - range.step;

      // Hours shrink where data begins within the step: 900 measured seconds give 0.25, and a step
      // wholly before the data gives 0.
      return {
        startedAt: start * 1_000,
        hours: Math.max(0, time - Math.max(start, dataSince)) / secondsOfHour,
        usage: usageKeys
          .map((key) => {
            const [namespace = "", node = ""] = key.split("\n");

            return {
              namespace,
              node,
              cpuRequested: at(cpuRequests, key, time),
              cpuUsed: at(cpuUsage, key, time),
              ramRequested: at(ramRequests, key, time),
              ramUsed: at(ramUsage, key, time),
            };
          })
          .filter((row) => row.cpuRequested || row.cpuUsed || row.ramRequested || row.ramUsed),
        capacity: nodes
          .map((node) => ({
            node,
            cpuCores: at(cpuCapacity, node, time),
            ramBytes: at(ramCapacity, node, time),
            presence: at(nodePresence, node, time),
          }))
          .filter(({ cpuCores, ramBytes }) => cpuCores || ramBytes),
      };
    }),
  };
};
