/*
 * Computes the usage and capacity of all the nodes of a cluster, both as sets for charts and as
 * the latest value of each metric. It waits for the names of the nodes, asks for their metrics in
 * one request and derives both forms from the same answer, so they can't disagree. If there are no
 * nodes to ask about, it gives the reason as a failure where one is known.
 */
import { comparer, computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { createPatientClock } from "#core/utilities/reactive/patient-clock.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { nodeStoreInjectionToken } from "#kube/kinds/node/node.ts";
import { errorsOfStoreInjectionToken } from "#kube/stores/contracts.ts";
import { getMetricLastPoints, getStep } from "#metrics/series/contracts.ts";
import {
  metricsSourceInUseInjectionToken,
  requestClusterMetricsByNodeNamesInjectionToken,
} from "#metrics/sources/contracts.ts";
import { activeThemeInjectionToken } from "#settings/themes/contracts.ts";
import { type ChartSets, clusterSets, toChartSets } from "../chart-sets.ts";
import { NothingToMeasure } from "../nothing-to-measure.ts";
import { metricsViewStateInjectable } from "../view-state.ts";

export type LastPoints = Readonly<Record<string, number>>;

type ClusterMetrics = {
  readonly timeRange: number;
  readonly sets: ChartSets;
  readonly lastPoints: LastPoints;
};

/**
 * Stands both for the time before the first answer and for having nothing to ask. Its range of 0
 * fits no real one.
 */
const none: ClusterMetrics = { timeRange: 0, sets: {}, lastPoints: {} };

/** The resources and usage of all nodes of a cluster, over time and now. */
export const clusterMetricsInjectable = getInjectable({
  id: "cluster-metrics",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Runs once per cluster. What is injected here is kept, and its observables are read in the
  // computation below.
  instantiate: (di, clusterId: string) => {
    const nodes = di.inject(nodeStoreInjectionToken, { clusterId });
    const getErrors = di.inject(errorsOfStoreInjectionToken, clusterId);
    const source = di.inject(metricsSourceInUseInjectionToken, clusterId);
    const viewState = di.inject(metricsViewStateInjectable, { clusterId, kind: "Cluster" });
    const clock = createPatientClock(di.inject(computedMinuteIntervalInjectionToken));
    // Nodes tell of themselves all the time.
    const nodeNames = computed(() => nodes.items.map((node) => node.getName()), {
      equals: comparer.structural,
    });
    const theme = di.inject(activeThemeInjectionToken);
    const request = di.inject(requestClusterMetricsByNodeNamesInjectionToken)(clusterId);

    return asyncComputed({
      getValueFromObservedPromise: async (): Promise<Result<ClusterMetrics>> => {
        // All observables are read before the `await`, as MobX doesn't track reads that come after
        // it.
        const names = nodeNames.get();

        // The source is read first, so the computation follows it even while there are no nodes.
        if (!source.get() || names.length === 0) {
          // Nobody asks for nodes that the user may not see, so nothing fails there.
          const [failure] = nodes.mayBeListed
            ? getErrors(nodes)
            : ["You have no right to list nodes"];

          // Only the first error is told. Without any, as when the nodes are still loading, the
          // result is an empty success and not a failure.
          return failure ? result.error(new NothingToMeasure(failure)) : result.ok(none);
        }

        // Subscribes to the ticks regardless of `liveUpdate`, unlike the panels of single objects.
        clock.get();
        const { timeRange } = viewState;
        const { chartCapacityColor } = theme.get().colors;
        const answer = await clock.waitFor(
          request(names, { range: timeRange, step: getStep(timeRange) }),
        );

        return result.map(answer, (metrics) => ({
          timeRange,
          lastPoints: getMetricLastPoints(metrics),
          sets: toChartSets(clusterSets, metrics, {
            timeRange,
            capacityColor: chartCapacityColor,
            // For a cluster with the id "one" this gives "one-cpuUsage".
            getId: (metric) => `${clusterId}-${metric}`,
          }),
        }));
      },
      valueWhenPending: result.ok(none),
      betweenUpdates: "show-latest-value",
    });
  },
});
