/*
 * Answers three channels about the Prometheus of a cluster: where it is, which providers there
 * are, and queries over a time range. Each answer is cut down to what its channel declares, with
 * errors turned into texts.
 */
import { computed } from "mobx";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import type { RangeAnswer } from "#metrics/series/contracts.ts";
import {
  prometheusDetailsChannel,
  prometheusMetricsProvidersChannel,
  prometheusQueryRangeChannel,
} from "../contracts.ts";
import { prometheusProviderInjectionToken, requestPrometheusInjectionToken } from "./contracts.ts";
import { prometheusHandlerDetailsInjectable } from "./prometheus-source.ts";

/**
 * The channels declare their errors as strings, so this is applied to each result before it is
 * handed over.
 */
const tellError = result.mapError(formatUnknownError);

export const prometheusDetailsChannelObserver = getComputedChannelObserverInjectable(
  prometheusDetailsChannel,
  (di, clusterId) => {
    const details = di.inject(prometheusHandlerDetailsInjectable, clusterId);

    return computed(() => {
      const found = details.get();

      // Undefined passes through, meaning that the search goes on. The provider is dropped, as it
      // carries functions and the channel promises only the path.
      return found && tellError(result.map(found, ({ prometheusPath }) => ({ prometheusPath })));
    });
  },
);

export const prometheusMetricsProvidersChannelObserver = getComputedChannelObserverInjectable(
  prometheusMetricsProvidersChannel,
  (di, clusterId) => {
    // Copies three plain fields and leaves out the functions of each provider.
    const providers = di
      .injectMany(prometheusProviderInjectionToken, clusterId)
      .map(({ kind, name, isConfigurable }) => ({ kind, name, isConfigurable }));

    return computed(() => providers);
  },
);

export const prometheusQueryRangeListener = getRequestChannelListenerInjectable({
  channel: prometheusQueryRangeChannel,
  // The cluster id picks the Prometheus; query, start, end and step go on as parameters. The cast
  // checks nothing at run time.
  getHandler:
    (di) =>
    async ({ clusterId, ...parameters }) =>
      tellError(
        (await di.inject(requestPrometheusInjectionToken, clusterId)(
          "/api/v1/query_range",
          parameters,
        )) as Result<RangeAnswer>,
      ),
});
