import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getComputedChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { MetricsMap, RangeAnswer, RangeParameters } from "#metrics/series/contracts.ts";

// Where the metrics of a cluster come from. Sources live in main, and windows ask for metrics alone.

/** `{ kind: "pods", queryName: "cpuUsage", options: { pods: "web-.*", namespace: "shop" } }` */
export type MetricsQuery = {
  readonly kind: "cluster" | "nodes" | "pods" | "pvc" | "ingress" | "latest-pods-metrics";
  readonly queryName: string;
  readonly options: Readonly<Record<string, string | readonly string[] | boolean | undefined>>;
};

/** The usage of a pod now: cores or bytes. */
export type LatestPodMetric = {
  readonly namespace: string;
  readonly pod: string;
  readonly value: number;
};

type LatestMetricsParameters = {
  /** Without any, those of the whole cluster. */
  readonly namespaces: readonly string[];
};

export type MetricsSourceSummary = {
  readonly id: string;
  readonly label: string;
  /** Of the enabled sources, that with the lowest number serves unless the user chose one. */
  readonly priority: number;
};

export type MetricsSource = MetricsSourceSummary & {
  readonly enabled: Reactive<boolean>;
  readonly requestRangeMetrics: (request: {
    readonly query: MetricsQuery;
    readonly params: RangeParameters;
  }) => Promise<Result<RangeAnswer>>;
  readonly requestLatestMetrics: (request: {
    readonly query: MetricsQuery;
    readonly params: LatestMetricsParameters;
  }) => Promise<Result<readonly LatestPodMetric[]>>;
};

/** One of each for every cluster. In main. */
export const metricsSourceInjectionToken = getInjectionToken2<(clusterId: string) => MetricsSource>(
  {
    id: "metrics-source",
    cardinality: "zero-or-many",
  },
)();

export const metricsQueryRangeChannel = getRequestChannel<
  {
    readonly clusterId: string;
    readonly query: MetricsQuery;
    readonly params: RangeParameters;
  },
  Result<RangeAnswer>
>("metrics-query-range-provider");

export const metricsQueryChannel = getRequestChannel<
  {
    readonly clusterId: string;
    readonly query: MetricsQuery;
    readonly namespaces: readonly string[];
  },
  Result<readonly LatestPodMetric[]>
>("metrics-query-provider");

export const metricsSourcesChannel = getRequestChannel<
  { readonly clusterId: string },
  readonly MetricsSourceSummary[]
>("all-metrics-sources");

/** The argument is the cluster id. */
export const primaryMetricsSourceChannel = getComputedChannel<
  MetricsSourceSummary | undefined,
  string
>("primary-metrics-source");

// In windows

/** Nothing while there is none. */
export const metricsSourceInUseInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<MetricsSourceSummary | undefined>
>({ id: "metrics-source-in-use", cardinality: "one" })();

export type RequestedRange = {
  readonly range: number;
  readonly step?: number | undefined;
  /** Of all that are known of a thing, the only ones that are of interest. */
  readonly queryNames?: readonly string[] | undefined;
};
type MetricsResult = Promise<Result<MetricsMap>>;

/** Asks for several metrics of the same thing. Those that the cluster's source does not know are left out. */
export const requestMetricsInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => (
    query: Omit<MetricsQuery, "queryName">,
    queryNames: readonly string[],
    params: RequestedRange,
  ) => MetricsResult
>({ id: "request-metrics", cardinality: "one" })();

export const requestPodMetricsInjectionToken = getInjectionToken2<
  (clusterId: string) => (request: {
    readonly name: string;
    readonly namespace: string;
    readonly container?: string | undefined;
    /** The labels that set the series apart: "pod, container, namespace" */
    readonly selector?: string | undefined;
    readonly params: RequestedRange;
  }) => MetricsResult
>({ id: "request-pod-metrics", cardinality: "one" })();

/** The usage of the pods of workloads together: `requestPodMetricsOfWorkloadsInjectionToken.for("Deployment")` */
export const requestPodMetricsOfWorkloadsInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => (
    names: readonly string[],
    options: { readonly namespace: string; readonly params: RequestedRange },
  ) => MetricsResult
>({ id: "request-pod-metrics-of-workloads", cardinality: "one" })();

export const requestPodMetricsForReplicaSetsInjectionToken =
  requestPodMetricsOfWorkloadsInjectionToken.for("ReplicaSet");

export const requestPodMetricsForStatefulSetsInjectionToken =
  requestPodMetricsOfWorkloadsInjectionToken.for("StatefulSet");

/** The resources and usage of nodes together. The error is a text. */
export const requestClusterMetricsByNodeNamesInjectionToken = getServiceInjectionToken<
  (
    clusterId: string,
  ) => (nodeNames: readonly string[], params: RequestedRange) => Promise<Result<MetricsMap, string>>
>("request-cluster-metrics-by-node-names");

/** The line above a chart that tells of its source: `metricsSourceInfoInjectionToken.for("prometheus")` */
export const metricsSourceInfoInjectionToken = getInjectionToken2<
  () => ComponentType<{ readonly clusterId: string }>
>({ id: "metrics-source-info", cardinality: "zero-or-one" })();
