/*
 * Declares the metrics panels for pods, containers and six kinds of workloads. All go through the
 * same panel builder and differ in their series, in how they ask for them and in what they add.
 * Each getRequest first injects the request for a cluster, then returns a function that is called
 * with an object and the parameters of the query.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import {
  requestPodMetricsInjectionToken,
  requestPodMetricsOfWorkloadsInjectionToken,
} from "#metrics/sources/contracts.ts";
import { podDetailsContainerMetricsInjectionToken } from "#resources/details/items/contracts.ts";
import { fromContainerStatuses } from "./chart-events.ts";
import { containerSets, workloadSets } from "./chart-sets.ts";
import { getMetricsPanelBunch } from "./metrics-panel.tsx";

export const podMetricsPanel = getMetricsPanelBunch({
  kind: "Pod",
  id: "metrics-of-pod-panel",
  sets: workloadSets,
  getRequest: (di, clusterId) => {
    const request = di.inject(requestPodMetricsInjectionToken, clusterId);

    return ({ name, namespace }, params) => request({ name, namespace, params });
  },
  // Calls a hook, so it may only be called while a component renders, and on each render.
  useFurtherEvents: ({ clusterId, name, namespace = "" }) =>
    fromContainerStatuses(
      useInject(podStoreInjectionToken, { clusterId }).getByName(name, namespace),
    ),
});

export const containerMetricsPanel = getMetricsPanelBunch({
  kind: "Container",
  injectionToken: podDetailsContainerMetricsInjectionToken,
  sets: containerSets,
  getRequest: (di, clusterId) => {
    const request = di.inject(requestPodMetricsInjectionToken, clusterId);

    // The selector names the container label, which findSeries below needs to tell the series
    // apart.
    return ({ name, namespace, container }, params) =>
      request({ name, namespace, container, selector: "pod, container, namespace", params });
  },
  // An answer may hold series of several containers. The first with the right name is taken, and
  // undefined is given if there is none.
  findSeries:
    ({ container }) =>
    (all) =>
      all.find(({ metric }) => metric.container === container),
});

export const workloadMetricsPanels = getInjectableBunch(
  ["DaemonSet", "Deployment", "Job", "ReplicaSet", "ReplicationController", "StatefulSet"].map(
    (kind) =>
      getMetricsPanelBunch({
        kind,
        sets: workloadSets,
        getRequest: (di, clusterId) => {
          const request = di.inject(
            requestPodMetricsOfWorkloadsInjectionToken.for(kind),
            clusterId,
          );

          // The request takes many names at once, hence the array of one.
          return ({ name, namespace }, params) => request([name], { namespace, params });
        },
      }),
  ),
);
