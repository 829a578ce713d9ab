/*
 * Keeps two maps per cluster, the latest CPU and memory figures of pods, and hands out a lookup by
 * measure and pod. Both are requested over a channel, again with each tick of the clock and when
 * the source, the selected namespaces or the access to them change. Without a source or a
 * selection the maps are empty.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { computedIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterIsGlobalWatchEnabledInjectionToken,
} from "#kube/clusters/contracts.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import {
  isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
  namespacesToFetchInjectionToken,
  selectReadableNamespaces,
} from "#kube/namespaces/contracts.ts";
import {
  metricsQueryChannel,
  metricsSourceInUseInjectionToken,
} from "#metrics/sources/contracts.ts";

/** In milliseconds. */
const pause = 30_000;

/**
 * Used for storing and for looking up, so both sides must keep to it. Namespace "web" and pod
 * "api-0" give "web/api-0".
 */
const toKey = (namespace: string | undefined, name: string) => `${namespace}/${name}`;

type UsageByPod = ReadonlyMap<string, number>;
const unknown: { readonly cpu: UsageByPod; readonly memory: UsageByPod } = {
  cpu: new Map(),
  memory: new Map(),
};

/** The usage of each pod that lists may show now. It is asked for all of them at once. */
export const latestPodUsageInjectable = getInjectable({
  id: "latest-pod-usage",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const clock = di.inject(computedIntervalInjectionToken, pause);
    const source = di.inject(metricsSourceInUseInjectionToken, clusterId);
    const request = di.inject(requestFromChannelInjectionToken);
    const namespaces = asReactive(di.inject(namespacesToFetchInjectionToken, clusterId));
    const seesAll = di.inject(clusterIsGlobalWatchEnabledInjectionToken, clusterId);
    const allowed = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    const areAll = di.inject(
      isNamespaceListSufficientToLoadFromAllNamespacesInjectionToken,
      clusterId,
    );

    const ask = async (queryName: string, selected: readonly string[]): Promise<UsageByPod> => {
      const answer = await request(metricsQueryChannel, {
        clusterId,
        query: { kind: "latest-pods-metrics", queryName, options: {} },
        namespaces: selected,
      });

      // An answer that isn't ok becomes an empty map, so one refused measure doesn't take the
      // other with it.
      return new Map(
        answer.isOk
          ? answer.value.map(({ namespace, pod, value }) => [toKey(namespace, pod), value])
          : [],
      );
    };

    const usage = asyncComputed({
      getValueFromObservedPromise: async () => {
        clock.get();
        // The outer read may come back empty; nothing is asked then.
        const selected = namespaces.get()?.get();

        if (!source.get() || !selected) {
          return unknown;
        }

        // Who may see only some of the namespaces would be refused the whole.
        const asked =
          areAll(selected) && seesAll.get()
            ? []
            : selectReadableNamespaces(selected, allowed.get());
        // Both measures are asked for the same namespaces and replaced together. An empty list
        // makes the Metrics Server source read the pods of the whole cluster in one request.
        const [cpu, memory] = await Promise.all([
          ask("cpuUsage", asked),
          ask("memoryUsage", asked),
        ]);

        return { cpu, memory };
      },
      valueWhenPending: unknown,
      betweenUpdates: "show-latest-value",
    });

    // Undefined means that there is no figure for the pod, which differs from a measured 0.
    return (measure: "cpu" | "memory", pod: Pod) =>
      usage.value.get()[measure].get(toKey(pod.getNs(), pod.getName()));
  },
});
