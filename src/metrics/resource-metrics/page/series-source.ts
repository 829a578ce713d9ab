import type { IComputedValue } from "mobx";
import { getInjectable2 } from "#core/container/injectable.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { type KubeResource, kubeResourcesInjectionToken } from "#kube/kind-registry/contracts.ts";
import {
  kubeResourceMetricSeriesSourceInjectionToken,
  type QueriedRange,
  queryPrometheusRangeInjectionToken,
} from "../contracts.ts";

/** The last so many seconds. */
const getRangeEndingNow = (rangeSeconds: number): QueriedRange => {
  const end = Math.floor(Date.now() / 1_000);

  return {
    start: end - rangeSeconds,
    end,
    step: Math.max(1, Math.floor(rangeSeconds / 120)),
  };
};

export const kubeResourceMetricSeriesSourceInjectable = getInjectable2({
  id: "kube-resource-metric-series-source",
  injectionToken: kubeResourceMetricSeriesSourceInjectionToken,
  consumptions: [kubeResourcesInjectionToken, queryPrometheusRangeInjectionToken],
  instantiate: (di) => {
    const getResources = di.inject(kubeResourcesInjectionToken);
    const getQueryRange = di.inject(queryPrometheusRangeInjectionToken);

    return () =>
      ({ kind, apiVersion, clusterId, namespace, name, rangeSeconds, query }) => {
        let run = noop;

        return {
          start: ({ push, fail }) => {
            let resources: IComputedValue<readonly KubeResource[]> | undefined;
            let isRunning = false;
            let hasStopped = false;

            const ask = async () => {
              const resource =
                resources &&
                asNonReactive(resources).find(({ metadata }) => metadata.name === name);

              if (!resource) {
                throw new Error(
                  `There is no resource named "${name}" to write the metric's query from.`,
                );
              }

              return getQueryRange()(clusterId, query(resource), getRangeEndingNow(rangeSeconds));
            };

            const unlessStopped =
              <Value>(tell: (value: Value) => void) =>
              (value: Value) => {
                if (!hasStopped) {
                  tell(value);
                }
              };

            run = () => {
              if (hasStopped || isRunning || !resources) {
                return;
              }

              isRunning = true;
              void ask()
                .finally(() => {
                  isRunning = false;
                })
                .then(unlessStopped(push), unlessStopped(fail));
            };

            const subscription = getResources()(
              kind,
              apiVersion,
              clusterId,
              namespace || undefined,
            ).subscribe();
            subscription.claim();
            subscription.value.then(
              unlessStopped((value) => {
                resources = value;
                run();
              }),
              unlessStopped(fail),
            );

            return () => {
              hasStopped = true;
              subscription.dispose();
            };
          },
          refresh: () => run(),
        };
      };
  },
});
