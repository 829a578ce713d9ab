import { getInjectable } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { expectKnownClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { nodeApiInjectionToken } from "#kube/kinds/node/node.ts";
import {
  type ClusterUsageSummary,
  summariseClusterUsageInjectionToken,
} from "#metrics/panels/contracts.ts";
import { getMetricLastPoints } from "#metrics/series/contracts.ts";
import { requestClusterMetricsByNodeNamesInjectionToken } from "#metrics/sources/contracts.ts";
import type { LastPoints } from "./cluster-metrics.ts";

/** In seconds. Only the last samples count. */
const range = 300;

const toSummary = (nodeCount: number, points: LastPoints): ClusterUsageSummary => {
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

export const summariseClusterUsageInjectable = getInjectable({
  id: "summarise-cluster-usage",
  injectionToken: summariseClusterUsageInjectionToken,
  instantiate:
    (di) =>
    async ({ clusterId }) => {
      await di.inject(expectKnownClusterInjectionToken, clusterId);
      const nodes = await di.inject(nodeApiInjectionToken, clusterId).listV2();

      if (!nodes.isOk) {
        throw new Error(`Could not list the cluster's nodes: ${formatUnknownError(nodes.error)}`);
      }

      if (nodes.value.length === 0) {
        return toSummary(0, {});
      }

      const metrics = await di.inject(requestClusterMetricsByNodeNamesInjectionToken)(clusterId)(
        nodes.value.map((node) => node.getName()),
        { range },
      );

      if (!metrics.isOk) {
        throw new Error(`Could not read the cluster's metrics: ${metrics.error}`);
      }

      return toSummary(nodes.value.length, getMetricLastPoints(metrics.value));
    },
});
