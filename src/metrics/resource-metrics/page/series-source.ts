/*
 * Makes a source that pushes the series of one metric of one resource. Starting it finds the API
 * version that the cluster serves, subscribes to the resources of the kind, waits for them and
 * asks Prometheus once; each refresh then asks again. The flags within a start keep requests from
 * overlapping, and silence those that outlast the source.
 */
import type { IComputedValue } from "mobx";
import { getInjectable2 } from "#core/container/injectable.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { parseApiVersion } from "#kube/api/paths.ts";
import { lookupApiResourceInjectionToken } from "#kube/discovery/contracts.ts";
import {
  getKubernetesApiVersion,
  type KubeResource,
  kubeResourcesInjectionToken,
} from "#kube/kind-registry/contracts.ts";
import {
  kubeResourceMetricSeriesSourceInjectionToken,
  type QueriedRange,
  queryPrometheusRangeInjectionToken,
} from "../contracts.ts";

/** The last so many seconds. */
const getRangeEndingNow = (rangeSeconds: number): QueriedRange => {
  const end = Math.floor(Date.now() / 1_000);

  // About 120 steps cover the range: 3600 seconds give a step of 30. A range of 60 would round
  // down to 0, hence the minimum of one second.
  return {
    start: end - rangeSeconds,
    end,
    step: Math.max(1, Math.floor(rangeSeconds / 120)),
  };
};

export const kubeResourceMetricSeriesSourceInjectable = getInjectable2({
  id: "kube-resource-metric-series-source",
  injectionToken: kubeResourceMetricSeriesSourceInjectionToken,
  consumptions: [
    kubeResourcesInjectionToken,
    lookupApiResourceInjectionToken,
    queryPrometheusRangeInjectionToken,
  ],
  instantiate: (di) => {
    const getLookup = di.inject(lookupApiResourceInjectionToken);
    const getResources = di.inject(kubeResourcesInjectionToken);
    const getQueryRange = di.inject(queryPrometheusRangeInjectionToken);

    /** A metric is for all versions of its kind, of which clusters serve different ones. */
    const findServedVersion = async (clusterId: string, kind: string, apiVersion: string) => {
      const { version, apiGroup } = parseApiVersion(apiVersion);
      const lookup = getLookup(clusterId);
      // The declared version goes first, and the group without a version is looked up only if that
      // finds nothing. If both come back empty, the declared version is used.
      const found =
        unwrapResult(await lookup({ kind, apiGroup, version })) ??
        unwrapResult(await lookup({ kind, apiGroup }));

      return getKubernetesApiVersion(found?.servedIn ?? apiVersion);
    };

    return () =>
      ({ kind, apiVersion, clusterId, namespace, name, rangeSeconds, query }) => {
        // Refreshing before the start does nothing; the start puts the real function here.
        let run = noop;

        return {
          start: ({ push, fail }) => {
            let resources: IComputedValue<readonly KubeResource[]> | undefined;
            let isRunning = false;
            let hasStopped = false;

            const ask = async () => {
              // Looked up anew for each request, so the query is written from the resource as it
              // is now. A change of the resource doesn't cause a request by itself.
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
              // A refresh that comes too early, too late or during a request is dropped, not
              // queued.
              if (hasStopped || isRunning || !resources) {
                return;
              }

              isRunning = true;
              // The flag is cleared before the outcome is told, so a receiver may refresh at once.
              // As both handlers go to one call, an error thrown by the push isn't reported as a
              // failed query.
              void ask()
                .finally(() => {
                  isRunning = false;
                })
                .then(unlessStopped(push), unlessStopped(fail));
            };

            let stop: Disposer = noop;

            const follow = async () => {
              const servedVersion = await findServedVersion(clusterId, kind, apiVersion);

              // The source may be stopped during the lookup. Without this check, a subscription
              // would begin that nobody disposes of.
              if (hasStopped) {
                return;
              }

              const subscription = getResources()(
                kind,
                servedVersion,
                clusterId,
                namespace || undefined,
              ).subscribe();
              // Set before the wait for the value, so that stopping in the meantime disposes of
              // the subscription too.
              stop = () => subscription.dispose();
              subscription.claim();
              resources = await subscription.value;
              run();
            };

            follow().catch(unlessStopped(fail));

            return () => {
              hasStopped = true;
              stop();
            };
          },
          // Reads the variable at the time of the call; passing its value would keep the function
          // that does nothing.
          refresh: () => run(),
        };
      };
  },
});
