import { sumBy } from "es-toolkit";
import { quantityToNumber } from "#core/utilities/texts/quantities.ts";
import type { Node } from "#kube/kinds/node/node.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { LastPoints } from "./cluster-metrics.ts";

type Figures = {
  /** Missing where nobody measures it. */
  readonly usage: number | undefined;
  /** Missing until all pods are loaded, where nobody measures them. So are the limits. */
  readonly requests: number | undefined;
  readonly limits: number | undefined;
  readonly allocatable: number;
  readonly capacity: number;
};

export type UsageFigures = {
  readonly cpu: Figures;
  readonly memory: Figures;
  readonly pods: Pick<Figures, "usage" | "allocatable" | "capacity">;
};

/** What the containers of the pods that run ask for. */
const sumOfPods = (pods: readonly Pod[], kind: "requests" | "limits", resource: string) =>
  sumBy(
    pods.filter((pod) => !["Succeeded", "Failed"].includes(pod.getStatusPhase() ?? "")),
    (pod) =>
      sumBy(
        pod.getContainers(),
        ({ resources }) => quantityToNumber(resources?.[kind]?.[resource] ?? "0") ?? 0,
      ),
  );

/** What is measured, and for the rest what the nodes and the pods say of themselves. */
export const getUsageFigures = (
  lastPoints: LastPoints,
  nodes: readonly Node[],
  pods: readonly Pod[] | undefined,
): UsageFigures => {
  const fromNodes = (name: string, read: (node: Node) => number) =>
    lastPoints[name] ?? sumBy(nodes, read);
  const fromPods = (name: string, kind: "requests" | "limits", resource: string) =>
    lastPoints[name] || (pods && sumOfPods(pods, kind, resource));

  return {
    cpu: {
      usage: lastPoints.cpuUsage,
      requests: fromPods("cpuRequests", "requests", "cpu"),
      limits: fromPods("cpuLimits", "limits", "cpu"),
      allocatable: fromNodes("cpuAllocatableCapacity", (node) => node.getCpuAllocatableCapacity()),
      capacity: fromNodes("cpuCapacity", (node) => node.getCpuCapacity()),
    },
    memory: {
      usage: lastPoints.memoryUsage,
      requests: fromPods("memoryRequests", "requests", "memory"),
      limits: fromPods("memoryLimits", "limits", "memory"),
      allocatable: fromNodes("memoryAllocatableCapacity", (node) =>
        node.getMemoryAllocatableCapacity(),
      ),
      capacity: fromNodes("memoryCapacity", (node) => node.getMemoryCapacity()),
    },
    pods: {
      usage: lastPoints.podUsage ?? pods?.length,
      allocatable: fromNodes("podAllocatableCapacity", (node) => node.getPodAllocatableCapacity()),
      capacity: fromNodes("podCapacity", (node) => node.getPodCapacity()),
    },
  };
};

export const hasUsage = ({
  cpuUsage,
  cpuRequests,
  memoryUsage,
  memoryRequests,
}: LastPoints): boolean =>
  [cpuUsage, cpuRequests, memoryUsage, memoryRequests].some((point) => point !== undefined);
