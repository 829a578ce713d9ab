/*
 * Describes nodes as a kind of the cluster and reads roles, capacity, conditions and system from
 * their metadata, spec and status. The store builds on these readers to split its nodes into
 * masters and workers and to count warnings. Conditions pass through a chain: all of them, then
 * those that hold, then those that are a cause for concern.
 */
import type { NodeCondition, NodeSpec, NodeStatus, Taint } from "kubernetes-types/core/v1.d.ts";
import { computed, makeObservable } from "mobx";
import { cpuUnitsToNumber, unitsToBytes } from "#core/utilities/texts/quantities.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import type { KubeObjectStoreDependencies } from "#kube/stores/base-store.ts";
import { NonNamespacedKubeObjectStore } from "#kube/stores/non-namespaced-store.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class Node extends KubeObject<NodeSpec, NodeStatus> {
  static readonly kind = "Node";
  static readonly namespaced = false;
  static readonly apiBase = "/api/v1/nodes";

  getNodeConditionText(): string {
    return this.getActiveConditions()
      .map(({ type }) => type)
      .join(" ");
  }

  getTaints(): readonly Taint[] {
    return this.spec.taints ?? [];
  }

  /**
   * Either name makes it a master, since clusters use the older "master" as well as
   * "control-plane".
   */
  isMasterNode(): boolean {
    return this.getRoleLabelItems().some((role) => ["master", "control-plane"].includes(role));
  }

  /** Its labels tell of its roles in several ways. */
  getRoleLabelItems(): readonly string[] {
    const { labels = {} } = this.metadata;
    // The role is the part of the label's name after the slash: "node-role.kubernetes.io/worker"
    // gives "worker". Other labels give null, which the filter below drops once it has become
    // undefined.
    const roles = Object.keys(labels).map((name) => /node-role\.kubernetes\.io\/+(.+)$/.exec(name));

    // Roles from label names come first, then those from label values. A role that is told of in
    // two ways is listed twice.
    return [
      ...roles.map((role) => role?.[1]),
      labels["kubernetes.io/role"],
      labels["node.kubernetes.io/role"],
    ].filter((role) => role !== undefined);
  }

  getRoleLabels(): string {
    return this.getRoleLabelItems().join(", ");
  }

  /** In cores. */
  getCpuCapacity(): number {
    // The first fallback covers a node that doesn't report its capacity, the second a quantity
    // that the helper gives no number for. The getters below do the same.
    return cpuUnitsToNumber(this.status?.capacity?.cpu ?? "0") ?? 0;
  }

  getCpuAllocatableCapacity(): number {
    return cpuUnitsToNumber(this.status?.allocatable?.cpu ?? "0") ?? 0;
  }

  /** In bytes. */
  getMemoryCapacity(): number {
    return unitsToBytes(this.status?.capacity?.memory ?? "0") ?? 0;
  }

  getMemoryAllocatableCapacity(): number {
    return unitsToBytes(this.status?.allocatable?.memory ?? "0") ?? 0;
  }

  getPodCapacity(): number {
    return Number(this.status?.capacity?.pods ?? 0);
  }

  getPodAllocatableCapacity(): number {
    return Number(this.status?.allocatable?.pods ?? 0);
  }

  /**
   * Puts a condition of its own making before the reported ones when the node is closed to new
   * pods, so that this shows up wherever conditions do.
   */
  getConditions(): readonly Pick<NodeCondition, "type" | "status">[] {
    const conditions = this.status?.conditions ?? [];

    return this.isUnschedulable()
      ? [{ type: "SchedulingDisabled", status: "True" }, ...conditions]
      : conditions;
  }

  getActiveConditions() {
    return this.getConditions().filter(({ status }) => status === "True");
  }

  /**
   * Most conditions of a node, such as MemoryPressure, are bad news when they hold. The ones
   * listed here are not, so any type that is unknown counts as a warning.
   */
  getWarningConditions() {
    return this.getActiveConditions().filter(
      ({ type }) => !["Ready", "HostUpgrades", "SchedulingDisabled"].includes(type),
    );
  }

  getKubeletVersion(): string {
    return this.status?.nodeInfo?.kubeletVersion ?? "<unknown>";
  }

  getOperatingSystem(): string {
    const { labels = {} } = this.metadata;

    // An empty label falls through to the next source as a missing one does, hence no "??" here.
    // The last resort is "linux".
    return (
      labels["kubernetes.io/os"] ||
      labels["beta.kubernetes.io/os"] ||
      this.status?.nodeInfo?.operatingSystem ||
      "linux"
    );
  }

  getOsImage(): string | undefined {
    return this.status?.nodeInfo?.osImage;
  }

  /** Its shells are entered in a way of their own. */
  isBottlerocketNode(): boolean {
    return this.getOsImage()?.startsWith("Bottlerocket") ?? false;
  }

  isUnschedulable(): boolean {
    return this.spec.unschedulable ?? false;
  }
}

/** "dedicated=gpu:NoSchedule" */
export const formatNodeTaint = ({ key, value, effect }: Taint): string =>
  `${[key, value].filter(Boolean).join("=")}:${effect}`;

export class NodeStore extends NonNamespacedKubeObjectStore<Node> {
  constructor(dependencies: KubeObjectStoreDependencies, api: KubeApi<Node>) {
    super(dependencies, api);
    // Makes both getters computed, so that the nodes are sorted again only after the items change,
    // not on each read by an observer. It has to come after super, as "this" doesn't exist before.
    makeObservable(this, { masterNodes: computed, workerNodes: computed });
  }

  get masterNodes(): readonly Node[] {
    return this.items.filter((node) => node.isMasterNode());
  }

  get workerNodes(): readonly Node[] {
    return this.items.filter((node) => !node.isMasterNode());
  }

  /**
   * Counts conditions and not nodes: a node with two warnings and another with one make three.
   */
  getWarningsCount(): number {
    return this.items.reduce((count, node) => count + node.getWarningConditions().length, 0);
  }
}

/**
 * Creates the store above in place of the default one, so that whoever injects it gets the split
 * into masters and workers.
 */
export const nodeKindBunch = declareClusterKind(Node, {
  createStore: (dependencies, api) => new NodeStore(dependencies, api),
});
export const nodeApiInjectionToken = nodeKindBunch.apiInjectionToken;
export const nodeStoreInjectionToken = nodeKindBunch.storeInjectionToken;
export const nodesInjectionToken = nodeKindBunch.consumables.resourcesInjectionToken;
export const getNodeInjectionToken = nodeKindBunch.getResourceInjectionToken;
export const isNode = nodeKindBunch.isOfKind;
