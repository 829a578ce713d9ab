/*
 * Turns usage series from Prometheus and the prices of nodes into a cost allocation and a trend
 * for one cluster. Both fetches run the same estimate, which joins the observations of a window
 * with a function that gives rates for a node, and then take their own part of its outcome.
 * Observations are kept by window until the rounded end of the range moves on, whereas nodes,
 * prices and overrides are read for every estimate, so a changed rate has its effect without new
 * usage queries. Detection empties what is kept.
 */
import { readOnce, type Subscribable } from "#core/subscribables/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { QueriedRange, QueryPrometheusRange } from "#metrics/resource-metrics/contracts.ts";
import { type CostProvider, type CostWindow, trendStepForWindow } from "./contracts.ts";
import { estimateAllocation } from "./estimate-allocation.ts";
import { getNodeFacts, type NodeFacts } from "./node-facts.ts";
import {
  type FetchedPrices,
  getNodePricer,
  type PriceCatalogue,
  type RateOverrides,
} from "./node-pricer.ts";
import {
  type AllocationObservations,
  type CapacityRow,
  secondsOfHour,
  toAllocationObservations,
  toRatesWhileMeasured,
  type UsageSeries,
} from "./observations.ts";
import {
  detectionQuery,
  getDataSinceQuery,
  getMeasuringSinceQuery,
  getUsageQueries,
} from "./usage-queries.ts";

export const estimatedCostProviderId = "estimated";

/** It has no address or the like to be called with. */
export const estimatedCostHandle = "prometheus";

const secondsOfSteps = { "1h": secondsOfHour, "1d": 24 * secondsOfHour };
/**
 * Counts steps, whose length comes from trendStepForWindow, so the two must agree for the buckets
 * to cover the window.
 */
const bucketsOfWindows: Readonly<Record<CostWindow, number>> = { "24h": 24, "7d": 7, "30d": 30 };

/** In seconds. Until the next time, nothing is asked for anew. */
const freshness = 300;

/**
 * Rounding the end down to a multiple of 300 seconds gives calls within the same five minutes an
 * equal range. With now at 1,000,000 milliseconds, the end is floor(1,000 / 300) × 300 = 900
 * seconds.
 */
const getRange = (window: CostWindow, now: number): QueriedRange => {
  const step = secondsOfSteps[trendStepForWindow[window]];
  const end = Math.floor(now / 1_000 / freshness) * freshness;

  // Both ends count as points, hence one step less than there are buckets: 24 points an hour apart
  // span 23 × 3,600 = 82,800 seconds.
  return { start: end - (bucketsOfWindows[window] - 1) * step, end, step };
};

type EstimateInputs = {
  readonly clusterId: string;
  readonly queryPrometheusRange: QueryPrometheusRange;
  readonly prometheusIsConfigured: Subscribable<boolean>;
  readonly listNodes: () => Promise<Result<readonly KubeObject[]>>;
  readonly getPriceCatalogues: () => Promise<readonly PriceCatalogue[]>;
  readonly getFetchedPrices: () => Promise<FetchedPrices>;
  readonly getRateOverrides: () => Promise<RateOverrides>;
  /**
   * In milliseconds; the queries get seconds.
   */
  readonly now: () => number;
};

/** Estimates costs by what Prometheus knows of a cluster, and by the prices of its nodes. */
export const getEstimatedCostProvider = ({
  clusterId,
  queryPrometheusRange,
  prometheusIsConfigured,
  listNodes,
  getPriceCatalogues,
  getFetchedPrices,
  getRateOverrides,
  now,
}: EstimateInputs): Pick<CostProvider, "detect" | "fetchAllocation" | "fetchTrend"> => {
  // The end is enough to tell ranges of one window apart, as start and step follow from it. The
  // promise is kept instead of its value, so that callers who come while it is pending share it.
  type Load = { readonly end: number; readonly observations: Promise<AllocationObservations> };
  const loads = new Map<CostWindow, Load>();

  const observe = async (
    window: CostWindow,
    range: QueriedRange,
  ): Promise<AllocationObservations> => {
    const step = trendStepForWindow[window];
    const ask = (query: string) => queryPrometheusRange(clusterId, query, range);

    // A failed query or an empty answer gives undefined, which later counts as no known beginning,
    // so the estimate goes on without it.
    const askSince = async (query: string) => {
      const [first] = await ask(query).catch(() => []);

      // The values are themselves times in seconds, and the earliest one is wanted.
      return first && Math.min(...first.values.map(([, value]) => Number(value)));
    };

    // The order matters for the destructuring: two beginnings first, then the pairs of name and
    // series. Unlike the beginnings, a usage query that fails rejects the whole, so that its usage
    // is not taken for 0.
    const [dataSince, measuringSince, ...answers] = await Promise.all([
      askSince(getDataSinceQuery(step)),
      askSince(getMeasuringSinceQuery(step)),
      ...Object.entries(getUsageQueries(step)).map(
        async ([name, query]) => [name, await ask(query)] as const,
      ),
    ]);
    const series = Object.fromEntries(answers) as UsageSeries;

    return toAllocationObservations({
      window,
      step,
      range,
      dataSince,
      series: {
        ...series,
        cpuUsage: toRatesWhileMeasured(series.cpuUsage, range.step, measuringSince),
      },
    });
  };

  const loadObservations = (window: CostWindow): Promise<AllocationObservations> => {
    const range = getRange(window, now());
    const known = loads.get(window);

    if (known?.end === range.end) {
      return known.observations;
    }

    const load = { end: range.end, observations: observe(window, range) };
    loads.set(window, load);
    // A failed load is forgotten, so that the next call asks again. The promise returned below
    // still rejects for its callers, as this handler sits on a branch of it.
    load.observations.catch(() => {
      // By now detection may have emptied the map, or a load for a later range may have taken the
      // place, and that one has to stay.
      if (loads.get(window) === load) {
        loads.delete(window);
      }
    });

    return load.observations;
  };

  const getRatesForNode = async () => {
    const [nodes, catalogues, fetched, overrides] = await Promise.all([
      listNodes(),
      getPriceCatalogues(),
      getFetchedPrices(),
      getRateOverrides(),
    ]);
    const getRates = getNodePricer({ catalogues, fetched, overrides });
    // A node list that could not be read counts as empty. Nodes are then priced by their measured
    // size, without cloud, type or region, and the estimate does not fail.
    const factsByName = new Map(
      (nodes.isOk ? nodes.value : []).map((node) => [node.metadata.name, getNodeFacts(node)]),
    );

    // Of nodes that have gone, Prometheus knows the size alone.
    return (name: string, capacity: CapacityRow | undefined) =>
      getRates(
        factsByName.get(name) ??
          ({
            name,
            isSpot: false,
            isArm: false,
            cpuCores: capacity?.cpuCores ?? 0,
            ramBytes: capacity?.ramBytes ?? 0,
            gpus: 0,
          } satisfies NodeFacts),
      );
  };

  // Rejected queries and errors thrown while estimating both end as an error result, so the
  // fetches need no handling of their own.
  const estimate = async (window: CostWindow) => {
    try {
      const [observations, getRates] = await Promise.all([
        loadObservations(window),
        getRatesForNode(),
      ]);

      return result.ok(estimateAllocation(observations, getRates));
    } catch (error) {
      return result.error(
        new Error(
          `Could not read usage from Prometheus to estimate costs: ${formatUnknownError(error)}`,
        ),
      );
    }
  };

  return {
    detect: async () => {
      // They may be of another Prometheus.
      loads.clear();

      // Prometheus not being configured is an answer and no failure: ok with undefined says that
      // there is no such source.
      if (!(await readOnce(prometheusIsConfigured))) {
        return result.ok(undefined);
      }

      const end = Math.floor(now() / 1_000);

      try {
        // Asks for the last ten minutes, a point for each minute. One series with a value is
        // enough to detect the source.
        const series = await queryPrometheusRange(clusterId, detectionQuery, {
          start: end - 600,
          end,
          step: 60,
        });

        return result.ok(
          series.some(({ values }) => values.length > 0) ? estimatedCostHandle : undefined,
        );
      } catch (error) {
        return result.error(
          new Error(
            `Could not ask Prometheus whether it has the usage data to estimate costs from: ${formatUnknownError(error)}`,
          ),
        );
      }
    },

    fetchAllocation: async (_handle, window) =>
      result.map(await estimate(window), ({ allocation }) => allocation),

    fetchTrend: async (_handle, window) => result.map(await estimate(window), ({ trend }) => trend),
  };
};
