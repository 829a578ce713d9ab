import type { TrendStep } from "./contracts.ts";
import type { UsageSeries } from "./observations.ts";

const measured = `kube_node_status_capacity{resource="cpu"}`;
const ofContainers = `container!="", container!="POD"`;
const ofWholePods = `container="", pod!=""`;

/** Pods are told of by their containers, and where these are not measured apart, as a whole. */
const perPod = (write: (matchers: string) => string) =>
  `(sum by (namespace, pod) (${write(ofContainers)}) or sum by (namespace, pod) (${write(ofWholePods)}))`;

/** The queries for what a cluster has and takes, as an average over each step. */
export const getUsageQueries = (step: TrendStep): Readonly<Record<keyof UsageSeries, string>> => {
  /** Counts what was there for a part of the step for that part. */
  const presentAverage = (selector: string) =>
    `sum_over_time(${selector}[${step}]) / scalar(max(count_over_time(${selector}[${step}])))`;

  const onNode = `* on (namespace, pod) group_left(node) (topk by (namespace, pod) (1, last_over_time(kube_pod_info[${step}])))`;
  const whileRunning = `* on (namespace, pod, container, uid) group_left() max by (namespace, pod, container, uid) (${presentAverage("kube_pod_container_status_running")})`;

  const requests = (resource: string) =>
    `sum by (namespace, node) (avg by (namespace, pod, container, uid, node) (avg_over_time(kube_pod_container_resource_requests{resource="${resource}", container!=""}[${step}])) ${whileRunning})`;
  const capacity = (resource: string) =>
    `max by (node) (avg_over_time(kube_node_status_capacity{resource="${resource}"}[${step}]))`;

  const measurements = `sum by (node) (count_over_time(${measured}[${step}]))`;

  const cpuUse = perPod(
    (matchers) => `rate(container_cpu_usage_seconds_total{${matchers}}[${step}])`,
  );
  const memoryUse = perPod((matchers) =>
    presentAverage(`container_memory_working_set_bytes{${matchers}}`),
  );

  return {
    cpuRequests: requests("cpu"),
    ramRequests: requests("memory"),
    cpuUsage: `sum by (namespace, node) (${cpuUse} ${onNode})`,
    ramUsage: `sum by (namespace, node) (${memoryUse} ${onNode})`,
    cpuCapacity: capacity("cpu"),
    ramCapacity: capacity("memory"),
    nodePresence: `${measurements} / scalar(max(${measurements}))`,
  };
};

/** Has values where the others have. */
export const detectionQuery = `count(${measured})`;

/** Gives the time of the first measurement in each step, to the minute. */
const getSinceQuery = (selector: string, step: TrendStep): string =>
  `min(min_over_time(timestamp(${selector})[${step}:1m]))`;

export const getDataSinceQuery = (step: TrendStep): string => getSinceQuery(measured, step);

/** Tells since when Prometheus measures at all. What nodes have may have come later. */
export const getMeasuringSinceQuery = (step: TrendStep): string => getSinceQuery("up", step);
