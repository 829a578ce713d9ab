import { sumBy } from "es-toolkit";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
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

type UsageFigures = {
  readonly cpu: Figures;
  readonly memory: Figures;
  readonly pods: Pick<Figures, "usage" | "allocatable" | "capacity">;
};

type Sums = Record<"requests" | "limits", Record<"cpu" | "memory", number>>;

const createSums = (): Sums => ({
  requests: { cpu: 0, memory: 0 },
  limits: { cpu: 0, memory: 0 },
});

/** Reading quantities takes long, and of thousands of pods only a few have changed since the last time. */
const knownSums = new WeakMap<Pod, Sums>();

/** One that waits for a node takes nothing of any. */
const isOnNode = (pod: Pod) => Boolean(pod.getNodeName());

/** What the containers of a pod ask for, while it runs. */
const getSums = (pod: Pod): Sums =>
  getOrInsertWith(knownSums, pod, () => {
    if (!isOnNode(pod) || ["Succeeded", "Failed"].includes(pod.getStatusPhase() ?? "")) {
      return createSums();
    }

    const add = (kind: "requests" | "limits", resource: string) =>
      sumBy(
        pod.getContainers(),
        ({ resources }) => quantityToNumber(resources?.[kind]?.[resource] ?? "0") ?? 0,
      );

    return {
      requests: { cpu: add("requests", "cpu"), memory: add("requests", "memory") },
      limits: { cpu: add("limits", "cpu"), memory: add("limits", "memory") },
    };
  });

const sumUp = (pods: readonly Pod[]): Sums => {
  const total = createSums();

  for (const pod of pods) {
    const { requests, limits } = getSums(pod);
    total.requests.cpu += requests.cpu;
    total.requests.memory += requests.memory;
    total.limits.cpu += limits.cpu;
    total.limits.memory += limits.memory;
  }

  return total;
};

/** The figures that are measured, and for the rest what the nodes and the pods say of themselves. */
export const getUsageFigures = (
  lastPoints: LastPoints,
  nodes: readonly Node[],
  pods: readonly Pod[] | undefined,
): UsageFigures => {
  const fromNodes = (name: string, read: (node: Node) => number) =>
    lastPoints[name] ?? sumBy(nodes, read);
  const sums = pods && sumUp(pods);
  const fromPods = (name: string, kind: "requests" | "limits", resource: "cpu" | "memory") =>
    lastPoints[name] || sums?.[kind][resource];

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
      usage: lastPoints.podUsage ?? pods?.filter(isOnNode).length,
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
