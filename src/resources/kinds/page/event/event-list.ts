/*
 * Defines the list of cluster events, from type and message to last seen time, and exports its
 * table id and column token.
 */
import { eventStoreInjectionToken, KubeEvent } from "#kube/kinds/event/event.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * The involved object is shown by kind and name, as in Pod: web, without its namespace.
 */
export const eventBunch = getKindList({
  id: "events",
  kindClass: KubeEvent,
  storeInjectionToken: eventStoreInjectionToken,
  isMadeByCluster: true,
  columns: [
    ["Type", 90, (event) => event.type],
    ["Message", 360, (event) => event.message],
    [
      "Involved object",
      220,
      (event) => `${event.involvedObject.kind}: ${event.involvedObject.name}`,
    ],
    ["Source", 160, (event) => event.getSource()],
    ["Count", 70, (event) => event.count],
    ["Last seen", 120, (event) => event.getLastSeenTime()],
  ],
});

export const eventTableId = eventBunch.kind;
export const eventColumnInjectionToken = eventBunch.contributables.columnInjectionToken;
