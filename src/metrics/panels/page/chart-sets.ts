/*
 * Declares which metrics each tab draws for several kinds of object, and turns the answers to
 * queries into datasets for charts. The metric name ties both ends together: `getMetricsOf` reads
 * the names for a request out of a declaration, and `toChartSets` looks the answers up under those
 * same names. A name that is changed in a declaration therefore changes what is asked for as well
 * as what is drawn.
 */
import { mapValues } from "es-toolkit";
import { type MetricsMap, normalizeMetrics, type Series } from "#metrics/series/contracts.ts";
import { getBarColor } from "#ui/components/charts/bar-options.ts";
import type { ChartDataset } from "#ui/components/charts/chart.tsx";

/** The series that are drawn at once, by the name of their tab. */
export type ChartSets = Readonly<Record<string, readonly ChartDataset[]>>;

/** Stands for the colour that the theme has for capacities. */
const capacity = "capacity";

/**
 * All four are strings, so the compiler doesn't notice when two of them are swapped. Mind the
 * order when adding a series.
 */
type SeriesDeclaration = readonly [metric: string, label: string, tooltip: string, color: string];
/**
 * The keys are also the labels of the tabs, in this order, and the first one is opened when the
 * chosen tab doesn't exist here. The chart options are looked up by the same key, so a new key
 * that is not about bytes needs an entry there too.
 */
export type SetsDeclaration = Readonly<Record<string, readonly SeriesDeclaration[]>>;

/**
 * Shared by the sets of workloads and of containers, so a change here shows in both.
 */
const filesystem: readonly SeriesDeclaration[] = [
  ["fsUsage", "File System Usage", "Bytes consumed on this filesystem", "#ffc63d"],
  ["fsWrites", "File System Writes", "Bytes written on this filesystem", "#ff963d"],
  ["fsReads", "File System Reads", "Bytes read on this filesystem", "#fff73d"],
];

/**
 * `satisfies` checks the shape and still keeps the exact keys in the type.
 */
export const workloadSets = {
  CPU: [["cpuUsage", "CPU Usage", "Container CPU cores usage", "#3D90CE"]],
  Memory: [["memoryUsage", "Memory Usage", "Container memory usage", "#c93dce"]],
  Network: [
    ["networkReceive", "Network Traffic Receive", "Bytes received by all containers", "#64c5d6"],
    [
      "networkTransmit",
      "Network Traffic Transmit",
      "Bytes transmitted from all containers",
      "#46cd9e",
    ],
  ],
  Filesystem: filesystem,
} satisfies SetsDeclaration;

export const containerSets = {
  CPU: [
    ["cpuUsage", "CPU Usage", "CPU cores usage", "#3D90CE"],
    ["cpuRequests", "CPU Requests", "CPU requests", "#30b24d"],
    ["cpuLimits", "CPU Limits", "CPU limits", capacity],
  ],
  Memory: [
    ["memoryUsage", "Memory Usage", "Memory usage", "#c93dce"],
    ["memoryRequests", "Memory Requests", "Memory requests", "#30b24d"],
    ["memoryLimits", "Memory Limits", "Memory limits", capacity],
  ],
  Filesystem: filesystem,
} satisfies SetsDeclaration;

export const clusterSets = {
  CPU: [
    ["cpuUsage", "CPU Usage", "CPU cores usage", "#3D90CE"],
    ["cpuRequests", "CPU Requests", "CPU requests", "#30b24d"],
    ["cpuAllocatableCapacity", "CPU Allocatable Capacity", "CPU allocatable capacity", "#032b4d"],
    ["cpuCapacity", "CPU Capacity", "CPU capacity", capacity],
  ],
  Memory: [
    ["memoryUsage", "Memory Usage", "Memory usage", "#c93dce"],
    ["workloadMemoryUsage", "Workload Memory Usage", "Workload memory usage", "#9cd3ce"],
    ["memoryRequests", "Memory Requests", "Memory requests", "#30b24d"],
    [
      "memoryAllocatableCapacity",
      "Memory Allocatable Capacity",
      "Memory allocatable capacity",
      "#032b4d",
    ],
    ["memoryCapacity", "Memory Capacity", "Memory capacity", capacity],
  ],
  Disk: [
    ["fsUsage", "Disk Usage", "Node filesystem usage in bytes", "#ffc63d"],
    ["fsSize", "Disk Size", "Node filesystem size in bytes", capacity],
  ],
  Pods: [
    ["podUsage", "Pods Usage", "Number of running Pods", "#30b24d"],
    ["podCapacity", "Pods Capacity", "Node Pods capacity", capacity],
  ],
} satisfies SetsDeclaration;

export const claimSets = {
  Disk: [
    ["diskUsage", "Disk Usage", "Volume disk usage", "#ffc63d"],
    ["diskCapacity", "Disk Capacity", "Volume disk capacity", capacity],
  ],
} satisfies SetsDeclaration;

export const ingressSets = {
  Network: [
    ["bytesSentSuccess", "Bytes sent, status 2xx", "Bytes sent with a status of 2xx", "#46cd9e"],
    ["bytesSentFailure", "Bytes sent, status 5xx", "Bytes sent with a status of 5xx", "#cd465a"],
  ],
  Duration: [
    ["requestDurationSeconds", "Request", "Request duration in seconds", "#48b18d"],
    ["responseDurationSeconds", "Response", "Response duration in seconds", "#73ba3c"],
  ],
} satisfies SetsDeclaration;

/**
 * Goes through the tabs in order and keeps duplicates. For `workloadSets` that gives seven names,
 * from `cpuUsage` to `fsReads`.
 */
export const getMetricsOf = (sets: SetsDeclaration): readonly string[] =>
  Object.values(sets).flatMap((series) => series.map(([metric]) => metric));

/** Makes the answers to queries the data of charts. It uses them up, so give it each one once. */
export const toChartSets = (
  sets: SetsDeclaration,
  metrics: MetricsMap,
  {
    timeRange,
    capacityColor,
    getId,
    findSeries = ([first]) => first,
  }: {
    /**
     * In seconds, as in the view state.
     */
    readonly timeRange: number;
    readonly capacityColor: string;
    /**
     * Gives the id of a dataset. The callers put the name of the object or cluster in it, so that
     * the same metric of two objects gets two ids.
     */
    readonly getId: (metric: string) => string;
    /**
     * May find nothing. The dataset then stays, with its label but without points.
     */
    readonly findSeries?: (all: readonly Series[]) => Series | undefined;
  },
): ChartSets =>
  mapValues(sets, (series) =>
    series.map(([metric, label, tooltip, color]) => {
      // All sets are gone through, even if only the metrics of one tab were asked for, so there
      // may be no answer under this name.
      const { result } = normalizeMetrics(metrics[metric], 60, timeRange).data;
      // The marker has to be replaced before `getBarColor` derives the background from it, since
      // "capacity" is no colour.
      const borderColor = color === capacity ? capacityColor : color;

      return {
        id: getId(metric),
        label,
        tooltip,
        borderColor,
        backgroundColor: getBarColor(borderColor),
        data: (findSeries(result)?.values ?? []).map(([x, y]) => ({ x, y })),
      };
    }),
  );
