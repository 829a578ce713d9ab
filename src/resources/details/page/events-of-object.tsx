/*
 * Shows the events that Kubernetes has recorded about an object, the latest first, as a section of
 * its details. The cluster is asked by kind and name, and the answer is then narrowed by uid,
 * since a name can be used again after an object is deleted. While loading, on failure and without
 * events, a line of text takes the place of the rows. Other code meets all this through the
 * exported section, which leaves out objects that are not in the cluster.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isLoading } from "#core/utilities/reactive/loadable.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { isInCluster } from "#kube/api/synthetic-objects.ts";
import { clusterAccessibleNamespacesPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { KubeEvent } from "#kube/kinds/event/event.ts";
import { kubernetesNamespacedResourcesForClusterInjectionToken } from "#kube/resource-sources/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import type { DetailsSection } from "./kind-details.tsx";

/**
 * The empty text at the end lets an event without any time be compared too. It sorts behind the
 * dated ones.
 */
const getLastTime = (event: KubeEvent) =>
  event.getLastTimestamp() ?? event.metadata.creationTimestamp ?? "";

/** An earlier object may have had the same name. Of nodes, the name stands in the place of the uid. */
const isAbout =
  (object: KubeObject) =>
  ({ involvedObject: { uid } }: KubeEvent): boolean =>
    !uid || uid === object.getId() || uid === object.getName();

/**
 * Keeps one resource for as long as the cluster, kind, name and namespace stay the same. The
 * object itself is not among the dependencies, so an updated copy of it does not start a new
 * request.
 */
const useEventsOf = (clusterId: string, object: KubeObject) => {
  const getResources = useInject(kubernetesNamespacedResourcesForClusterInjectionToken, clusterId);
  const accessible = useInject(clusterAccessibleNamespacesPreferencesInjectionToken, clusterId);
  const { kind } = object;
  // The namespace is empty for objects of the cluster itself, such as nodes. All accessible
  // namespaces are then searched.
  const [name, namespace] = [object.getName(), object.getNs()];

  return useMemo(
    () =>
      getResources({
        KubeClass: KubeEvent,
        // Who may look into some namespaces only can't ask the whole cluster about a node.
        namespaces: computed(() => (namespace ? [namespace] : [...accessible])),
        fieldSelector: `involvedObject.kind=${kind},involvedObject.name=${name}`,
      }),
    [getResources, accessible, kind, name, namespace],
  );
};

const EventsOfObject = observer(({ clusterId, object }: DetailsProps) => {
  const loadable = useEventsOf(clusterId, object).get();

  // Has to come first, as there is no value to look into before the loading is over.
  if (isLoading(loadable)) {
    return <NoItemsDetailItem>Loading…</NoItemsDetailItem>;
  }

  // A failed request shows its error as text instead of throwing, so the rest of the details is
  // not affected.
  if (!loadable.value.isOk) {
    return <NoItemsDetailItem>{formatUnknownError(loadable.value.error)}</NoItemsDetailItem>;
  }

  // Swapping the two sides of the comparison puts the latest first. Timestamps in ISO format sort
  // as text in the order of time.
  const events = loadable.value.value
    .filter(isAbout(object))
    .toSorted((one, other) => getLastTime(other).localeCompare(getLastTime(one)));

  return events.length === 0 ? (
    <NoItemsDetailItem>No events lately</NoItemsDetailItem>
  ) : (
    events.map((event) => <EventRow key={event.getId()} event={event} />)
  );
});

const EventRow = ({ event }: { readonly event: KubeEvent }) => {
  const { reason, message } = event;
  // The count of a series goes before the event's own, and an event with neither has happened
  // once. With 3 the row begins "3 times, last", with 1 it shows the time alone.
  const count = event.series?.count ?? event.count ?? 1;

  return (
    <Div
      $padding={{ vertical: "xs", right: "xs", left: "s" }}
      $border={{ bottom: { width: "xxs", color: "grey60" }, exceptLast: true }}
    >
      <Div $flex={{ gap: "xs" }}>
        <Span $font={{ bold: "600" }} $color={event.isWarning() ? "warning" : "textHighlight"}>
          {reason}
        </Span>
        <Span $flexChild $textAlign="right" $color="textMuted">
          {count > 1 && `${count} times, last `}
          <ReactiveDuration timestamp={getLastTime(event)} /> ago
        </Span>
      </Div>
      <Div $font={{ forceWrap: true }}>{message}</Div>
      <Div $color="textMuted" $font={{ size: "xs" }}>
        {event.getRecorder()}
      </Div>
    </Div>
  );
};

/**
 * The order number puts the events behind the metrics, which stand at 29, and before contributions
 * with a higher one.
 */
export const eventsSection: DetailsSection = {
  isVisible: isInCluster,
  title: "Events",
  orderNumber: 40,
  Component: EventsOfObject,
};
