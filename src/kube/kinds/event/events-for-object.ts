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
