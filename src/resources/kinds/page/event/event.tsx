/*
 * Shows the events of a cluster in a table and a single event in a details panel, both built from
 * the same kind bunch. Content, raw content and sorting of a column come from separate callbacks,
 * so a cell may render a component and still sort by plain text or by a number.
 */
import { eventKindBunch, type KubeEvent } from "#kube/kinds/event/event.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { LocalRefLinkButton } from "#resources/details/page/links.tsx";
import { toAge, toReference } from "#resources/details/page/values.tsx";
import { namespaceColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { EventMessage } from "./event-message.tsx";

/** In whole seconds, as most events have it. */
const getLastSeen = (event: KubeEvent) => event.getLastTimestamp()?.replace(/\.\d+/, "");

export const eventBunch = getKindList(eventKindBunch, {
  isMadeByCluster: true,
  hasAllColumns: true,
  defaultSorting: { sortBy: "last-seen", orderBy: "asc" },
  layout: { isSelectable: false, resizableColumnId: "message" },
  columns: [
    ["Type", 80, (event) => event.type],
    {
      id: "message",
      header: "Message",
      size: 220,
      content: (event) => (
        <EventMessage message={event.message ?? ""} isWarning={event.isWarning()} />
      ),
      rawContent: (event) => event.message,
      sortingCallback: (event) => event.message,
    },
    namespaceColumn,
    {
      id: "object",
      header: "Involved Object",
      size: 180,
      // A reference may lack parts. Without an API version the object counts as one of `v1`, so `{
      // kind: "Pod", name: "web" }` links to a core pod and reads "Pod: web".
      content: (
        { involvedObject: { apiVersion = "v1", kind = "", name = "", namespace } },
        tab: ClusterTab,
      ) => (
        <LocalRefLinkButton
          {...{ apiVersion, kind, name, namespace }}
          {...tab}
          $font={{ underline: true, noWrap: true }}
          $className="ListLink"
        >
          {kind}: {name}
        </LocalRefLinkButton>
      ),
      // The name alone, without the kind that the cell puts before it.
      rawContent: ({ involvedObject }) => involvedObject.name,
      sortingCallback: ({ involvedObject }) => involvedObject.name,
    },
    ["Source", 160, (event) => event.getRecorder() || event.getSource()],
    {
      id: "last-seen",
      orderNumber: 80,
      header: "Last Seen",
      size: 165,
      content: getLastSeen,
      rawContent: getLastSeen,
      // Negated, so that the default ascending order puts the newest first. A missing time parses
      // to NaN, which `|| 0` turns into 0; as present-day times are negative here, such events
      // come last.
      sortingCallback: (event) => -Date.parse(event.getLastTimestamp() ?? "") || 0,
    },
  ],
});

export const {
  kind: eventTableId,
  kind: eventsTableKind,
  columnInjectionToken: eventColumnInjectionToken,
} = eventBunch;

/**
 * The count of a series goes before that of the event itself, and an event without a
 * `firstTimestamp` counts as first seen at its `eventTime`.
 */
export const eventDetailsInjectable = getKindDetails(eventKindBunch, {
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
