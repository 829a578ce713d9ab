/*
 * Sums up what the nodes of a cluster have and use now, and offers that as a function to AI
 * conversations. A call checks and connects the cluster, lists its nodes, asks for the metrics of
 * those nodes by name and reduces the series to their last points. A failed list or request is
 * thrown as an error with a readable text, while a single figure that is missing becomes null.
 */
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  connectClusterInjectionToken,
  expectKnownClusterInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { nodeApiInjectionToken } from "#kube/kinds/node/node.ts";
import { getMetricLastPoints } from "#metrics/series/contracts.ts";
import { requestClusterMetricsByNodeNamesInjectionToken } from "#metrics/sources/contracts.ts";
import type { LastPoints } from "./cluster-metrics.ts";

/** Nothing where nobody measures it. */
type Figure = number | null;

/** What a cluster has and takes now: cores, bytes and numbers of pods. */
type ClusterUsageSummary = {
  /**
   * Counted from the listed nodes, so it is right even where metrics are missing.
   */
  readonly nodeCount: number;
  readonly cpu: Readonly<
    Record<"usage" | "requests" | "limits" | "allocatable" | "capacity", Figure>
  >;
  readonly memory: ClusterUsageSummary["cpu"];
  /**
   * What the points call podUsage is given as running.
   */
  readonly pods: Readonly<Record<"running" | "allocatable" | "capacity", Figure>>;
  readonly filesystem: Readonly<Record<"usage" | "size", Figure>>;
};

/** In seconds. Only the last samples count. */
const range = 300;

const toSummary = (nodeCount: number, points: LastPoints): ClusterUsageSummary => {
  // Only a missing point becomes null; a measured 0 stays 0. Null also survives being written as
  // JSON, where an undefined property would vanish.
  const of = (name: string) => points[name] ?? null;

  return {
    nodeCount,
    cpu: {
      usage: of("cpuUsage"),
      requests: of("cpuRequests"),
      limits: of("cpuLimits"),
      allocatable: of("cpuAllocatableCapacity"),
      capacity: of("cpuCapacity"),
    },
    memory: {
      usage: of("memoryUsage"),
      requests: of("memoryRequests"),
      limits: of("memoryLimits"),
      allocatable: of("memoryAllocatableCapacity"),
      capacity: of("memoryCapacity"),
    },
    pods: {
      running: of("podUsage"),
      allocatable: of("podAllocatableCapacity"),
      capacity: of("podCapacity"),
    },
    filesystem: { usage: of("fsUsage"), size: of("fsSize") },
  };
};

export const summariseClusterUsageInjectable = make(
  "summarise-cluster-usage",
  (di) =>
    async ({ clusterId }: { readonly clusterId: string }): Promise<ClusterUsageSummary> => {
      // These steps are awaited one after the other, so a rejection for an unknown cluster ends
      // the call before a connection is tried, and the nodes are asked for only after connecting.
      await di.inject(expectKnownClusterInjectionToken, clusterId);
      await di.inject(connectClusterInjectionToken, clusterId);
      const nodes = await di.inject(nodeApiInjectionToken, clusterId).listV2();

      if (!nodes.isOk) {
        throw new Error(`Could not list the cluster's nodes: ${formatUnknownError(nodes.error)}`);
      }

      // Without nodes there are no names to ask metrics for. The answer is then a count of 0 with
      // every figure null, and no error.
      if (nodes.value.length === 0) {
        return toSummary(0, {});
      }

      // The names limit the metrics to the nodes just listed, which is why the list has to come
      // first.
      const metrics = await di.inject(requestClusterMetricsByNodeNamesInjectionToken)(clusterId)(
        nodes.value.map((node) => node.getName()),
        { range },
      );

      if (!metrics.isOk) {
        throw new Error(`Could not read the cluster's metrics: ${metrics.error}`);
      }

      return toSummary(nodes.value.length, getMetricLastPoints(metrics.value));
    },
);

/**
 * The output description states the units and the meaning of null, so it has to change together
 * with toSummary.
 */
export const clusterUsageFunctionBunch = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<{ readonly clusterId: string }, ClusterUsageSummary>()(
    "cluster-usage",
  ),
  offeredIn: "every-conversation",
  description:
    "Tells what all nodes of a cluster together have and use now: CPU, memory, pods and disk, with what pods request.",
  inputDescription: "`clusterId` (string): the Ostrel cluster id.",
  inputSchema: { required: ["clusterId"], properties: { clusterId: { type: "string" } } },
  outputDescription:
    "CPU in cores, memory and disk in bytes. What nobody measures in the cluster is null.",
  invoke: { instantiate: (di) => () => di.inject(summariseClusterUsageInjectable)() },
});
