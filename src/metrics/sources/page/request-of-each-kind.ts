/*
 * Offers requests for the metrics of a pod, of the pods of workloads, and of a set of nodes. Each
 * picks a fixed list of metric names, turns the names of things into a regular expression, and
 * leaves the asking to the shared request for metrics. Pods of workloads are found by the way
 * Kubernetes names them and not by their owners, so a new kind needs its own name ending here.
 */
import { mapValues } from "es-toolkit";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { pipeline } from "#core/utilities/functions/pipeline.ts";
import { result } from "#core/utilities/results/result.ts";
import { type MetricsMap, sumSeries } from "#metrics/series/contracts.ts";
import {
  requestClusterMetricsByNodeNamesInjectionToken,
  requestMetricsInjectionToken,
  requestPodMetricsInjectionToken,
  requestPodMetricsOfWorkloadsInjectionToken,
} from "../contracts.ts";

/**
 * Each name costs a request of its own, unless the caller narrows them down with queryNames.
 */
const usageOfPods = [
  "cpuUsage",
  "memoryUsage",
  "networkReceive",
  "networkTransmit",
  "fsUsage",
  "fsWrites",
  "fsReads",
];

/**
 * Requests and limits are set per container. Network metrics are missing here because the
 * containers of a pod share one network.
 */
const usageOfContainers = [
  "cpuUsage",
  "cpuRequests",
  "cpuLimits",
  "memoryUsage",
  "memoryRequests",
  "memoryLimits",
  "fsUsage",
  "fsWrites",
  "fsReads",
];

/**
 * With sixteen names, this is the longest of the lists, and so the one that sends the most
 * requests.
 */
const metricsOfClusters = [
  "memoryUsage",
  "workloadMemoryUsage",
  "memoryRequests",
  "memoryLimits",
  "memoryCapacity",
  "memoryAllocatableCapacity",
  "cpuUsage",
  "cpuRequests",
  "cpuLimits",
  "cpuCapacity",
  "cpuAllocatableCapacity",
  "podUsage",
  "podCapacity",
  "podAllocatableCapacity",
  "fsSize",
  "fsUsage",
];

/** Kubernetes draws the random parts of names from these. */
const random = "[bcdfghjklmnpqrstvwxz2456789]";

/** How the pods of each kind are named, after their workload. */
const podNameEndings = {
  DaemonSet: `-${random}{5}`,
  Deployment: `-${random}{1,10}-${random}{5}`,
  Job: `-([0-9]+-)?${random}{5}`,
  ReplicaSet: `-${random}{5}`,
  ReplicationController: `-${random}{5}`,
  StatefulSet: "-[0-9]+",
};

/** A regular expression that can stand in a text of PromQL as it is. */
const toPattern = (names: readonly string[]) =>
  names.map((name) => name.replaceAll(".", "[.]")).join("|");

export const requestPodMetricsInjectable = getInjectable({
  id: "request-pod-metrics",
  injectionToken: requestPodMetricsInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const requestMetrics = di.inject(requestMetricsInjectionToken, clusterId);

    // The pod goes out both as a pattern and as its plain name: "web.1" becomes "web[.]1" in pods
    // and stays "web.1" in podName. Leaving out the container, and not merely the selector, is
    // what switches to the metrics of whole pods.
    return ({ name, namespace, container, selector = "pod, namespace", params }) =>
      requestMetrics(
        {
          kind: "pods",
          options: { pods: toPattern([name]), podName: name, namespace, container, selector },
        },
        container === undefined ? usageOfPods : usageOfContainers,
        params,
      );
  },
});

/**
 * Makes one injectable per kind, so the keys of podNameEndings are also the kinds that can be
 * asked for.
 */
export const requestPodMetricsOfWorkloads = getInjectableBunch(
  Object.entries(podNameEndings).map(([kind, ending]) =>
    getInjectable({
      id: `request-pod-metrics-of-${kind}`,
      injectionToken: requestPodMetricsOfWorkloadsInjectionToken.for(kind),
      lifecycle: getKeyedSingletonLifecycle<string>(),
      instantiate: (di, clusterId: string) => {
        const requestMetrics = di.inject(requestMetricsInjectionToken, clusterId);

        return (names, { namespace, params }) => {
          // The names "web" and "api" of StatefulSets give "(web|api)-[0-9]+", which fits "web-0"
          // and "api-12". Without the parentheses the ending would belong to "api" alone.
          const pods = `(${toPattern(names)})${ending}`;

          // podName holds a pattern here, not a name, and regexMode says so. Grouping by namespace
          // alone makes one series of all the pods.
          return requestMetrics(
            {
              kind: "pods",
              options: { pods, podName: pods, regexMode: true, namespace, selector: "namespace" },
            },
            usageOfPods,
            params,
          );
        };
      },
    }),
  ),
);

/**
 * Nodes are passed as a pattern and as a list. The series of each metric are then added up, so
 * every chart gets the nodes as one, and an error becomes a text for display.
 */
export const requestClusterMetricsByNodeNamesInjectable = provide(
  requestClusterMetricsByNodeNamesInjectionToken,
  (di) => {
    return (clusterId) => async (nodeNames, params) => {
      const requestMetrics = di.inject(requestMetricsInjectionToken, clusterId);
      const answer = await requestMetrics(
        { kind: "cluster", options: { nodes: toPattern(nodeNames), nodeNames } },
        metricsOfClusters,
        params,
      );

      // A metric without a value stays undefined and is not summed.
      return pipeline(
        answer,
        result.map((metrics: MetricsMap) => mapValues(metrics, (each) => each && sumSeries(each))),
        result.mapError(formatUnknownError),
      );
    };
  },
);
