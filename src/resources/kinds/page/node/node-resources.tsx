/*
 * Shows a table of a node's resources with capacity, allocatable amount, and what its pods request
 * and are limited to. Quantities from the node's status and from the pods are turned into plain
 * numbers first, added up, and formatted only when a cell is rendered. Pods come from the shared
 * index once the cluster's pod store is complete, and until then from a request for this node
 * alone. While neither has answered, the last two columns show "--" rather than a misleading zero.
 */
import { observer } from "mobx-react";
import { useEffect, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { bytesToUnits, quantityToNumber } from "#core/utilities/texts/quantities.ts";
import { apiKubeGetInjectionToken } from "#kube/internal-proxy/contracts.ts";
import type { Node } from "#kube/kinds/node/node.ts";
import { Pod, podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { podsByNodeForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import {
  addAmounts,
  getPodResources,
  type ResourceAmounts,
} from "#kube/kinds/pod/pod-resources.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";

/**
 * One row of the table, with amounts as plain numbers: bytes for memory and storage, cores for
 * CPU.
 */
type Resource = {
  readonly id: string;
  readonly capacity: number | undefined;
  readonly allocatable: number | undefined;
  /** Nothing until the pods are known. */
  readonly requests: number | undefined;
  readonly limits: number | undefined;
};

/**
 * Resources not listed here, such as those of device plugins, appear under their own id.
 */
const names: Readonly<Record<string, string>> = {
  cpu: "CPU",
  memory: "Memory",
  "ephemeral-storage": "Ephemeral Storage",
  "hugepages-1Gi": "Hugepages-1Gi",
  "hugepages-2Mi": "Hugepages-2Mi",
  pods: "Pods",
};

/**
 * Matches memory, ids that end in "storage" and ids that start with "hugepages-"; the rest are
 * treated as plain counts.
 */
const isInBytes = (id: string) => id === "memory" || /storage$|^hugepages-/.test(id);

const format = (id: string, amount: number | undefined) => {
  if (amount === undefined) {
    return "--";
  }

  // Going back through Number drops trailing zeros: 3 becomes "3.00" and then 3, while 0.256
  // becomes 0.26.
  return isInBytes(id) ? bytesToUnits(amount) : Number(amount.toFixed(2));
};

/**
 * The share is of the allocatable amount, not of the capacity, and may exceed 100% for limits. An
 * amount of zero or unknown gets no share, and an allocatable amount of zero never becomes a
 * divisor.
 */
const formatShare = ({ id, allocatable }: Resource, amount: number | undefined) =>
  amount && allocatable
    ? `${format(id, amount)} (${Math.round((amount / allocatable) * 100)}%)`
    : format(id, amount);

const columns = [
  {
    id: "name",
    header: "Resource",
    renderValue: ({ id }: Resource) => names[id] ?? id,
  },
  {
    id: "capacity",
    header: "Capacity",
    size: 85,
    renderValue: ({ id, capacity }: Resource) => format(id, capacity),
  },
  {
    id: "allocatable",
    header: "Allocatable",
    size: 100,
    renderValue: ({ id, allocatable }: Resource) => format(id, allocatable),
  },
  {
    id: "requests",
    header: "Requests",
    size: 120,
    renderValue: (resource: Resource) => formatShare(resource, resource.requests),
  },
  {
    id: "limits",
    header: "Limits",
    size: 115,
    renderValue: (resource: Resource) => formatShare(resource, resource.limits),
  },
];

/**
 * Pods in these phases have finished and no longer hold their requests, though they may still be
 * listed on the node.
 */
const hasEnded = (pod: Pod) => ["Succeeded", "Failed"].includes(pod.getStatusPhase() ?? "");

/** The pods of a node. While those of the whole cluster are loaded, it asks for them alone. */
const usePodsOfNode = (clusterId: string, node: string): readonly Pod[] | undefined => {
  const getPods = useInject(podsByNodeForInjectionToken, { clusterId });
  const { isComplete } = useInject(podStoreInjectionToken, { clusterId });
  const get = useInject(apiKubeGetInjectionToken, clusterId);
  // Undefined means not answered yet, which differs from an empty array for a node without pods.
  const [own, setOwn] = useState<readonly Pod[]>();
  // Read on each render, even while incomplete, so that the observer follows the index.
  const known = getPods({ node }).get();

  useEffect(() => {
    const leaving = new AbortController();
    const { signal } = leaving;

    // Once the store is complete no request is sent; if it completes during one, the effect runs
    // again and the cleanup aborts it.
    if (!isComplete) {
      const query = [["fieldSelector", `spec.nodeName=${node}`]] as const;
      void get({ path: Pod.apiBase, query, init: { signal } }).then((found) => {
        // An answer that comes after the cleanup is dropped, so it can't overwrite the pods of
        // another node. A failed request leaves the state as it was.
        if (found.isOk && !signal.aborted) {
          const { items } = found.value as { readonly items: readonly object[] };
          // The answer holds plain objects; the code below needs the methods of Pod, such as
          // getStatusPhase().
          setOwn(items.map((item) => new Pod(item)));
        }
      });
    }

    return () => leaving.abort();
  }, [get, node, isComplete]);

  return isComplete ? known : own;
};

/** The resources of a node, and how much of them its pods have been promised. */
export const NodeResources = observer(({ object, clusterId }: DetailsProps<Node>) => {
  // Stays undefined while the pods are unknown, and the rows below rely on that to tell "unknown"
  // from "none".
  const pods = usePodsOfNode(clusterId, object.getName())?.filter((pod) => !hasEnded(pod));
  const add = (bound: "requests" | "limits") =>
    addAmounts(...(pods ?? []).map((pod) => getPodResources(pod, bound)));
  const { capacity, allocatable } = object.status ?? {};
  // Pods are a resource of the node too, but no container requests them, so their number is added
  // by hand: 8 running pods against 110 allocatable show as 7%.
  const requests: ResourceAmounts = { ...add("requests"), pods: pods?.length ?? 0 };
  const limits = add("limits");
  const read = (quantity = "") => quantityToNumber(quantity);

  return (
    <DetailItemTable
      items={Object.keys({ ...capacity, ...allocatable }).map((id) => ({
        id,
        capacity: read(capacity?.[id]),
        allocatable: read(allocatable?.[id]),
        requests: pods && (requests[id] ?? 0),
        limits: pods && (limits[id] ?? 0),
      }))}
      columns={columns}
      getRowId={({ id }) => id}
      primaryColumnId="name"
    />
  );
});
