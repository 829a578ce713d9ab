/*
 * Keeps one reactive map per cluster with the metrics of its nodes, and hands out a function that
 * picks a single node's last points from it. The map is computed again when the clock ticks or the
 * source in use changes. A failed request counts as an empty answer.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";
import type { Node } from "#kube/kinds/node/node.ts";
import { getItemMetrics, getMetricLastPoints, type MetricsMap } from "#metrics/series/contracts.ts";
import {
  metricsSourceInUseInjectionToken,
  requestMetricsInjectionToken,
} from "#metrics/sources/contracts.ts";

/** In milliseconds. */
const pause = 30_000;

/** In seconds. Only the last sample counts. */
const range = 60;

const queryNames = ["cpuUsage", "memoryUsage", "fsUsage", "fsSize"];

const unknown: MetricsMap = {};

/** The usage of each node of a cluster now, asked for all of them at once. */
export const latestNodeUsageInjectable = getInjectable({
  id: "latest-node-usage",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const clock = di.inject(computedIntervalInjectionToken, pause);
    const source = di.inject(metricsSourceInUseInjectionToken, clusterId);
    const request = di.inject(requestMetricsInjectionToken, clusterId);

    const usage = asyncComputed({
      getValueFromObservedPromise: async () => {
        // Read for tracking alone: a tick runs this function again, which is what repeats the
        // request. It has to stay before the first await, since later reads aren't tracked.
        clock.get();

        return source.get()
          ? unwrapResultOr(
              await request({ kind: "nodes", options: {} }, queryNames, { range, step: range }),
              unknown,
            )
          : unknown;
      },
      valueWhenPending: unknown,
      betweenUpdates: "show-latest-value",
    });

    // A node that the answer doesn't hold falls back to the empty map instead of undefined.
    return (node: Node) =>
      getMetricLastPoints(getItemMetrics(usage.value.get(), node.getName()) ?? unknown);
  },
});
