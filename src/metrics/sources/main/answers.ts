/*
 * Answers in main what windows ask about metrics. Requests for values pass through one gate, which
 * turns them away unless the cluster is ready and has a primary source, and then hands them to
 * that source. Windows also get the list of sources, and a computed value that follows the primary
 * one.
 */
import { comparer, computed } from "mobx";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { result } from "#core/utilities/results/result.ts";
import { clusterIsReadyInjectionToken } from "#kube/clusters/contracts.ts";
import {
  type MetricsSource,
  type MetricsSourceSummary,
  metricsQueryChannel,
  metricsQueryRangeChannel,
  metricsSourceInjectionToken,
  metricsSourcesChannel,
  primaryMetricsSourceChannel,
} from "../contracts.ts";
import { primaryMetricsSourceForClusterInjectable } from "./primary-source.ts";

/**
 * Sources carry functions and reactive values, which cannot be sent to another process, so only
 * the plain fields go out.
 */
const summarise = ({ id, label, priority }: MetricsSourceSummary): MetricsSourceSummary => ({
  id,
  label,
  priority,
});

const noSource = result.error("No metrics source");
const notConnected = result.error("The cluster is not connected");

/** Charts ask all the time, and a cluster that refuses the login may ask the user for it each time. */
const ask = <Answer>(di: Di, clusterId: string, request: (source: MetricsSource) => Answer) => {
  // This has to come before the source is looked up, because finding out which source is enabled
  // may itself send requests to the cluster.
  if (!asNonReactive(di.inject(clusterIsReadyInjectionToken, clusterId))) {
    return notConnected;
  }

  const source = asNonReactive(di.inject(primaryMetricsSourceForClusterInjectable, clusterId));

  return source ? request(source) : noSource;
};

export const getAllMetricsSourcesChannelHandler = getRequestChannelListenerInjectable({
  channel: metricsSourcesChannel,
  // Lists sources whether or not they are enabled, and does not ask whether the cluster is ready.
  getHandler:
    (di) =>
    ({ clusterId }) =>
      di.injectMany(metricsSourceInjectionToken, clusterId).map(summarise),
});

export const metricsRangeChannelListener = getRequestChannelListenerInjectable({
  channel: metricsQueryRangeChannel,
  getHandler:
    (di) =>
    ({ clusterId, query, params }) =>
      ask(di, clusterId, (source) => source.requestRangeMetrics({ query, params })),
});

export const metricsChannelListener = getRequestChannelListenerInjectable({
  channel: metricsQueryChannel,
  getHandler:
    (di) =>
    ({ clusterId, query, namespaces }) =>
      ask(di, clusterId, (source) =>
        source.requestLatestMetrics({ query, params: { namespaces } }),
      ),
});

export const primaryMetricsSourceChannelHandler = getComputedChannelObserverInjectable(
  primaryMetricsSourceChannel,
  (di, clusterId) => {
    const primary = di.inject(primaryMetricsSourceForClusterInjectable, clusterId);

    // A summary is a new object each time. Compared by identity, every recomputation would count
    // as a change and be sent to windows, even with the same id, label and priority.
    return computed(
      () => {
        const source = primary.get();

        return source && summarise(source);
      },
      { equals: comparer.structural },
    );
  },
);
