import { uniqBy } from "es-toolkit";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { kubeObjectStoreLifecycle, type StoreParameter } from "#kube/stores/contracts.ts";
import { createStoreIndex } from "#kube/stores/store-index.ts";
import { declareIndex } from "../declare-index.ts";
import { eventStoreInjectionToken, type KubeEvent } from "./event.ts";

const getEventsByObject = createStoreIndex((event: KubeEvent) => [event.involvedObject?.uid]);

/** Whether there is nothing new to tell: the same events, seen last at the same time. */
const eventArrayEquals = (left: readonly KubeEvent[], right: readonly KubeEvent[]): boolean =>
  left.length === right.length &&
  left.every(
    (event, index) =>
      event.getId() === right[index]?.getId() && event.lastTimestamp === right[index].lastTimestamp,
  );

/** By the object's uid. Events are loaded by the views that list objects. */
export const eventsForObject = declareIndex({
  id: "events-for-object",
  names: ["uid"],
  stores: [eventStoreInjectionToken],
  find: ([events], { uid }) => getEventsByObject(events, uid),
  isPassive: true,
  equals: eventArrayEquals,
});

export const eventsForObjectInjectionToken = eventsForObject.injectionToken;
export const eventsForObjectForInjectionToken = eventsForObject.forInjectionToken;

/** By the node's name, under which kubelets report. */
export const eventsForNode = declareIndex({
  id: "events-for-node",
  names: ["name"],
  stores: [eventStoreInjectionToken],
  find: ([events], { name }) =>
    getEventsByObject(events, name).filter(({ involvedObject }) => involvedObject?.kind === "Node"),
  isPassive: true,
  equals: eventArrayEquals,
});

export const eventsForNodeInjectionToken = eventsForNode.injectionToken;

/** The first warning of each object, without those of pods that have recovered or are gone. */
export const filterWarningsInjectionToken = getInjectionToken<
  Promise<(events: readonly KubeEvent[]) => readonly KubeEvent[]>,
  StoreParameter
>({ id: "filter-warnings" });

/** Pods of the system have such a priority. */
const highPriority = 500_000;

export const filterWarningsInjectable = getInjectable({
  id: "filter-warnings",
  injectionToken: filterWarningsInjectionToken,
  lifecycle: kubeObjectStoreLifecycle,
  instantiate: async (di, { clusterId }) => {
    const pods = await di.inject(podStoreInjectionToken, { clusterId });

    const isOfInterest = ({ involvedObject }: KubeEvent) => {
      if (involvedObject?.kind !== "Pod") {
        return true;
      }

      const pod = pods.getById(involvedObject.uid ?? "");

      return Boolean(pod && (pod.hasIssues() || (pod.spec.priority ?? 0) >= highPriority));
    };

    return (events: readonly KubeEvent[]) =>
      uniqBy(
        events.filter((event) => event.isWarning()),
        ({ involvedObject }) => involvedObject?.uid,
      ).filter(isOfInterest);
  },
});
