/*
 * Follows two computed channels for a given cluster ID and hands out what they carry: the details
 * of its Prometheus, and the metrics providers there are. Both are keyed singletons, so consumers
 * that ask for the same cluster share one followed value.
 */
import {
  prometheusDetailsInjectionToken,
  prometheusMetricsProvidersInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { prometheusDetailsChannel, prometheusMetricsProvidersChannel } from "../contracts.ts";

export const prometheusDetailsInjectable = getInjectable({
  id: "prometheus-details",
  injectionToken: prometheusDetailsInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) =>
    di.inject(followComputedChannelInjectionToken)({
      channel: prometheusDetailsChannel,
      pendingValue: undefined,
    })(clusterId),
});

/**
 * Stands in until the providers arrive, so readers can go through a list at once; pending details
 * are undefined instead.
 */
const noProviders = [] as const;

export const metricsProvidersInjectable = getInjectable({
  id: "metrics-providers",
  injectionToken: prometheusMetricsProvidersInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) =>
    di.inject(followComputedChannelInjectionToken)({
      channel: prometheusMetricsProvidersChannel,
      pendingValue: noProviders,
    })(clusterId),
});
