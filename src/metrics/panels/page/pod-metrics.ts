/*
 * One shared function builds a value that asks for metrics again by itself, and two injectables
 * keep such a value per pod and per container. Readers of the same pod in the same cluster
 * therefore share one value and its requests. The third injectable reads the values of many pods
 * and joins them into a map by uid. No source, a failed request and an answer still on its way all
 * look the same to readers: undefined, or no entry in the map.
 */
import { computed, type IComputedValue } from "mobx";
import type { Di } from "#core/container/di.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  getKeyedSingletonLifecycleForObject,
} from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { MetricsMap } from "#metrics/series/contracts.ts";
import {
  metricsSourceInUseInjectionToken,
  requestPodMetricsInjectionToken,
} from "#metrics/sources/contracts.ts";

// What pods have taken in the last hour, asked for anew every minute while somebody reads it

type PodOfCluster = {
  readonly clusterId: string;
  readonly name: string;
  readonly namespace: string;
};
type ContainerOfPod = PodOfCluster & { readonly container: string };

/** In seconds. */
const range = 3600;

/**
 * The cluster id is split off because it only picks the source and the request; the rest is passed
 * on as what to measure.
 */
const followMetrics = (
  di: Di,
  { clusterId, ...measured }: PodOfCluster & { readonly container?: string },
  complaint: string,
) => {
  const minutes = di.inject(computedMinuteIntervalInjectionToken);
  const source = di.inject(metricsSourceInUseInjectionToken, clusterId);
  const request = di.inject(requestPodMetricsInjectionToken, clusterId);
  const logWarning = di.inject(logWarningInjectionToken);

  return asyncComputed({
    getValueFromObservedPromise: async (): Promise<MetricsMap | undefined> => {
      // The value is not used; reading it makes each new minute run this function again. It has to
      // be read before the first await, as does the source below, because MobX tracks only what is
      // read synchronously.
      minutes.get();

      // The source is tracked too, so metrics are asked for as soon as one turns up.
      if (!source.get()) {
        return undefined;
      }

      // For a pod this sends name, namespace and range. A container adds its name and a selector
      // that names the container label as well.
      const answer = await request({
        ...measured,
        ...(measured.container && { selector: "pod, container, namespace" }),
        params: { range },
      });

      if (answer.isOk) {
        return answer.value;
      }

      // Logged and not thrown, so one pod that fails doesn't break the map of many. The next
      // minute tries again.
      logWarning(complaint, answer.error);

      return undefined;
    },
  });
};

export const podMetricsInjectable = getInjectable({
  id: "pod-metrics",
  lifecycle: getKeyedSingletonLifecycleForObject<PodOfCluster>()(
    "clusterId",
    "name",
    "namespace",
  )(),
  instantiate: (di, pod: PodOfCluster) => followMetrics(di, pod, "Failed to request pod metrics"),
});

export const podContainerMetricsInjectable = getInjectable({
  id: "pod-container-metrics",
  lifecycle: getKeyedSingletonLifecycleForObject<ContainerOfPod>()(
    "clusterId",
    "name",
    "namespace",
    "container",
  )(),
  instantiate: (di, container: ContainerOfPod) =>
    followMetrics(di, container, "Failed to request pod metrics for a container"),
});

/** Gives the metrics of many pods by their uids, as far as they are known. */
export const getPodsMetricsInjectable = getInjectable({
  id: "get-pods-metrics",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate:
    (di, clusterId: string) =>
    (pods: readonly Pod[]): IComputedValue<ReadonlyMap<string, MetricsMap>> =>
      computed(
        () =>
          new Map(
            pods.flatMap((pod) => {
              // The namespace is part of the key and must be a string, so a missing one becomes
              // "".
              const { name, namespace = "", uid } = pod.metadata;
              // Injected inside the computed, which runs again whenever one pod's metrics change.
              // The keyed lifecycle then hands back the values that exist, so a second run starts
              // no second set of requests.
              const metrics = di
                .inject(podMetricsInjectable, { clusterId, name, namespace })
                .value.get();

              // Of two pods with one answer the map has one entry, and the other joins once its
              // metrics arrive.
              return metrics ? [[uid, metrics] as const] : [];
            }),
          ),
      ),
});
