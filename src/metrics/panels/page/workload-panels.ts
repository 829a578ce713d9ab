import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import {
  requestPodMetricsInjectionToken,
  requestPodMetricsOfWorkloadsInjectionToken,
} from "#metrics/sources/contracts.ts";
import { fromContainerStatuses } from "./chart-events.ts";
import { workloadSets } from "./chart-sets.ts";
import { getMetricsPanelBunch } from "./metrics-panel.tsx";

export const podMetricsPanel = getMetricsPanelBunch({
  kind: "Pod",
  sets: workloadSets,
  getRequest: (di, clusterId) => {
    const request = di.inject(requestPodMetricsInjectionToken, clusterId);

    return ({ name, namespace }, params) => request({ name, namespace, params });
  },
  useFurtherEvents: ({ clusterId, name, namespace }) =>
    fromContainerStatuses(
      useInject(podStoreInjectionToken, { clusterId }).getByName(name, namespace),
    ),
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

          return ({ name, namespace }, params) => request([name], { namespace, params });
        },
      }),
  ),
);
