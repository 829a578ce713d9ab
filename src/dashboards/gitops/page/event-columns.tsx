/*
 * Maps Kubernetes events to the cells of the shared dashboard table and picks the columns for the
 * recent activity. Warnings stand out by icon and type colour; the message keeps its normal
 * colour.
 */
import type { KubeEvent } from "#kube/kinds/event/event.ts";
import { InfoIcon, WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { getDashboardTableColumns } from "./dashboard-columns.tsx";

const columns = getDashboardTableColumns((event: KubeEvent) => {
  const { involvedObject, reason, message, series } = event;
  const isWarning = event.isWarning();
  // The count of a series goes before the event's own, and an event with neither happened once.
  // With a series of 12 and an own count of 1, the cell shows 12.
  const count = series?.count ?? event.count ?? 1;

  return {
    status: isWarning ? "Warning" : "Normal",
    Icon: isWarning ? WarningIcon : InfoIcon,
    iconColor: isWarning ? "warning" : "grey25",
    kind: involvedObject.kind ?? "",
    name: involvedObject.name ?? "",
    namespace: involvedObject.namespace ?? "",
    typeText: reason,
    typeColor: isWarning ? "warning" : "inherit",
    messageText: message,
    count,
    countValue: count,
    ageTimestamp: event.getLastTimestamp() ?? event.metadata.creationTimestamp,
  };
});

/** The columns for events in the recent activity of a dashboard. */
export const eventColumns = [
  columns.status(),
  columns.kind(115),
  columns.name(140),
  columns.namespace(105),
  columns.type(120),
  columns.message(),
  columns.count(),
  columns.age(),
];
