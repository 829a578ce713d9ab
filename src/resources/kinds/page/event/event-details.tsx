/*
 * Sets the rows of the event details view: what happened to which object, then the source, times
 * and count.
 */
import { KubeEvent } from "#kube/kinds/event/event.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toAge, toReference } from "#resources/details/page/values.tsx";

/**
 * First Seen falls back to eventTime when firstTimestamp is null or undefined. The count of a
 * series takes precedence over the event's own count, even if it is 0.
 */
export const eventDetailsInjectable = getKindDetails(KubeEvent, {
  firstRows: [
    ["Message", ({ object }) => object.message],
    ["Reason", ({ object }) => object.reason],
    ["Type", ({ object }) => object.type],
    ["Involved Object", ({ object, ...tab }) => toReference(object.involvedObject, tab)],
  ],
  rows: [
    ["Source", ({ object }) => object.getRecorder()],
    [
      "First Seen",
      ({ object: { firstTimestamp, eventTime } }) => toAge(firstTimestamp ?? eventTime),
    ],
    ["Last Seen", ({ object }) => toAge(object.getLastTimestamp())],
    ["Count", ({ object: { series, count } }) => series?.count ?? count],
  ],
});
