import { comparer, computed } from "mobx";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  type MetricsSourceSummary,
  metricsQueryChannel,
  metricsQueryRangeChannel,
  metricsSourceInjectionToken,
  metricsSourcesChannel,
  primaryMetricsSourceChannel,
} from "../contracts.ts";
import { primaryMetricsSourceForClusterInjectable } from "./primary-source.ts";

const summarise = ({ id, label, priority }: MetricsSourceSummary): MetricsSourceSummary => ({
  id,
  label,
  priority,
});

const noSource = result.error("No metrics source");

export const getAllMetricsSourcesChannelHandler = getRequestChannelListenerInjectable({
  channel: metricsSourcesChannel,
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
      asNonReactive(
        di.inject(primaryMetricsSourceForClusterInjectable, clusterId),
      )?.requestRangeMetrics({ query, params }) ?? noSource,
});

export const metricsChannelListener = getRequestChannelListenerInjectable({
  channel: metricsQueryChannel,
  getHandler:
    (di) =>
    ({ clusterId, query, namespaces }) =>
      asNonReactive(
        di.inject(primaryMetricsSourceForClusterInjectable, clusterId),
      )?.requestLatestMetrics({ query, params: { namespaces } }) ?? noSource,
});

export const primaryMetricsSourceChannelHandler = getComputedChannelObserverInjectable(
  primaryMetricsSourceChannel,
  (di, clusterId) => {
    const primary = di.inject(primaryMetricsSourceForClusterInjectable, clusterId);

    return computed(
      () => {
        const source = primary.get();

        return source && summarise(source);
      },
      { equals: comparer.structural },
    );
  },
);
