/*
 * Assigns pods to nodes and writes the first status that containers start from. A pod that fits
 * nowhere is reported once, then tried again every second until a node fits, the pod is gone or
 * the cluster is over. All pods share one counter, which spreads them over the nodes and keeps
 * their addresses apart.
 */
import { getNow } from "../objects.ts";
import type { StoredObject } from "../store.ts";
import { type Life, type Status, withConditions } from "./life.ts";

/**
 * "PreferNoSchedule" is only a wish and keeps nobody away. A toleration without a key or an effect
 * matches any, so one with just the key "gpu" covers both "NoSchedule" and "NoExecute" taints of
 * that key. Values are not compared.
 */
const isToleratedBy =
  ({ spec }: StoredObject) =>
  ({ key, effect }: { readonly key: string; readonly effect: string }) =>
    effect === "PreferNoSchedule" ||
    spec.tolerations?.some(
      (one: Status) => (!one.key || one.key === key) && (!one.effect || one.effect === effect),
    );

/** Whether a pod may run on a node. */
export const fitsNode = (pod: StoredObject, { metadata, spec }: StoredObject) =>
  (spec.taints ?? []).every(isToleratedBy(pod)) &&
  Object.entries(pod.spec.nodeSelector ?? {}).every(
    ([key, value]) => metadata.labels?.[key] === value,
  );

/** Finds nodes for pods, however long that takes. */
export const createScheduler = ({ store, wait, change, refresh, report }: Life) => {
  let count = 0;

  const findNode = (pod: StoredObject): string | undefined => {
    const nodes = store
      .list("/nodes")
      .filter((node) => !node.spec.unschedulable && fitsNode(pod, node));
    // Counts searches, not placed pods, so retries move it on too.
    count += 1;

    // A node named in the pod wins without a check whether it fits. Otherwise nodes take turns:
    // with 3 fitting nodes, count 4 picks index 1. With none, the index is `NaN` and the result
    // undefined.
    return pod.spec.nodeName ?? nodes[count % nodes.length]?.metadata.name;
  };

  const refuse = (pod: StoredObject) => {
    const message = `0/${store.list("/nodes").length} nodes are available: none fits the pod.`;
    report(
      { collection: "/pods", object: pod },
      { reason: "FailedScheduling", message, type: "Warning", component: "default-scheduler" },
    );
    change("/pods", pod, (current) => ({
      ...current,
      status: {
        ...current.status,
        conditions: withConditions(current.status.conditions, {
          type: "PodScheduled",
          status: "False",
          reason: "Unschedulable",
          message,
        } as Status),
      },
    }));
  };

  return async (pod: StoredObject): Promise<StoredObject | undefined> => {
    let nodeName = findNode(pod);

    if (!nodeName) {
      refuse(pod);
    }

    while (!nodeName) {
      // Waits before the search, as the first one has just failed, and gives up on a pod that was
      // deleted meanwhile.
      if (!(await wait(1_000)) || !refresh("/pods", pod)) {
        return undefined;
      }

      nodeName = findNode(pod);
    }

    report(
      { collection: "/pods", object: pod },
      {
        reason: "Scheduled",
        message: `Successfully assigned ${pod.metadata.namespace}/${pod.metadata.name} to ${nodeName}`,
        component: "default-scheduler",
      },
    );
    const node = store.get("/nodes", undefined, nodeName);

    // No kubelet has ever reported from there, and so none runs the pod.
    if (node && !node.status) {
      return undefined;
    }

    const hostIP = node?.status.addresses[0].address;
    // The name of the node needs a number after its first hyphen. For "node-2" and count 300 the
    // parts after 10 are 103, 1 and 44, since 300 is 1 * 256 + 44. The last two repeat after
    // 65,536 searches.
    const podIP = `10.${101 + (Number(nodeName.split("-")[1]) % 100)}.${(count >> 8) & 255}.${count & 255}`;

    // Writes an entry for each container, because later status changes only map over the entries
    // that exist. Gives undefined if the pod is gone.
    return change("/pods", pod, (current) => ({
      ...current,
      spec: { ...current.spec, nodeName },
      status: {
        ...current.status,
        hostIP,
        hostIPs: [{ ip: hostIP }],
        podIP,
        podIPs: [{ ip: podIP }],
        startTime: getNow(),
        conditions: withConditions(current.status.conditions, {
          type: "PodScheduled",
          status: "True",
        }),
        containerStatuses: current.spec.containers.map(
          ({ name, image }: { readonly name: string; readonly image: string }) => ({
            name,
            image,
            imageID: "",
            ready: false,
            started: false,
            restartCount: 0,
            state: { waiting: { reason: "ContainerCreating" } },
            lastState: {},
          }),
        ),
      },
    }));
  };
};
