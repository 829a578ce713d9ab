/*
 * Sends range queries to the Prometheus of a cluster over a messaging channel, and derives from
 * the cluster's followed details whether there is one. The first is a single request with a single
 * answer, the second a subscribable that changes with the details.
 */
import { autorun, computed } from "mobx";
import { prometheusDetailsInjectionToken } from "#catalog/clusters/contracts.ts";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { getSubscribableInjectableBunch } from "#core/subscribables/contracts.ts";
import { prometheusQueryRangeChannel } from "#metrics/prometheus/contracts.ts";
import {
  prometheusIsConfiguredInjectionToken,
  queryPrometheusRangeInjectionToken,
} from "../contracts.ts";

export const queryPrometheusRangeInjectable = provide(queryPrometheusRangeInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  return async (clusterId, query, range) => {
    const answer = await request(prometheusQueryRangeChannel, { clusterId, query, ...range });

    // The channel tells of a failure as a value, while callers here rely on a rejection.
    if (!answer.isOk) {
      throw new Error(answer.error);
    }

    // Values become texts whatever the answer holds, as the series type promises.
    return answer.value.data.result.map(({ metric, values }) => ({
      metric,
      values: values.map(([time, value]) => [time, String(value)] as const),
    }));
  };
});

export const prometheusIsConfiguredBunch = getSubscribableInjectableBunch<
  boolean,
  [clusterId: string]
>()({
  id: "prometheus-is-configured",
  source: {
    consumptions: [prometheusDetailsInjectionToken],
    instantiate: (di) => {
      const getDetails = di.injectMaybe(prometheusDetailsInjectionToken);

      return () => (clusterId) => ({
        derive: () => {
          const details = getDetails(clusterId);
          // Resolving it again has no effect, so the autorun can stay active after the first
          // result and keep the details followed until it is stopped.
          const found = Promise.withResolvers<void>();

          // What comes from main is there only while somebody follows it.
          const stop = autorun(() => {
            // A failed result counts as well: the answer is then known, and it is false.
            if (details?.get()) {
              found.resolve();
            }
          });

          return {
            value: computed(() => details?.get()?.isOk ?? false),
            ready: found.promise,
            stop,
          };
        },
      });
    },
  },
});

export const prometheusIsConfiguredInjectable = getInjectable2({
  id: "prometheus-is-configured",
  injectionToken: prometheusIsConfiguredInjectionToken,
  instantiate: (di) => () => di.inject(prometheusIsConfiguredBunch.subscribable),
});
