/*
 * Finds and draws what stands behind a service: its endpoints, its endpoint slices and the pods
 * its selector matches. Three lookups by namespace feed two observer components, which serve as
 * sections of the service's details panel. A contributed component can take over the endpoints
 * section, and it then receives the endpoints object but not the slices.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import { endpointSliceStoreInjectionToken } from "#kube/kinds/endpoint-slice/endpoint-slice.ts";
import { endpointsStoreInjectionToken } from "#kube/kinds/endpoints/endpoints.ts";
import { podsInNamespaceForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import type { Service } from "#kube/kinds/service/service.ts";
import { byLabels } from "#kube/stores/base-store.ts";
import { getItemsByNamespace } from "#kube/stores/store-index.ts";
import { showKubeObjectDetailsPanelInjectionToken } from "#resources/details/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { serviceDetailsEndpointComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { useReplacement } from "#resources/details/page/replaceable.tsx";
import { PodsTable } from "#resources/details/workloads/page/pods-table.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

// What answers for a service

/** By the service's name and namespace. */
export const endpointsByService = declareIndex({
  id: "endpoints-by-service",
  names: ["name", "namespace"],
  stores: [endpointsStoreInjectionToken],
  // Endpoints carry the same name as their service, so this is a direct lookup that gives at most
  // one object.
  find: ([endpoints], { name, namespace }) => endpoints.getByName(name, namespace),
});

export const endpointsByServiceInjectionToken = endpointsByService.injectionToken;
/**
 * This variant is first given a cluster id and then the name and namespace, as the components
 * below do.
 */
export const endpointsByServiceForInjectionToken = endpointsByService.forInjectionToken;

/** The same in their newer form. */
export const endpointSlicesByService = declareIndex({
  id: "endpoint-slices-by-service",
  names: ["name", "namespace"],
  stores: [endpointSliceStoreInjectionToken],
  // One service may have several slices with names of their own, so they are matched by the label
  // that holds the service's name, not by name.
  find: ([slices], { name, namespace }) =>
    getItemsByNamespace(slices, namespace).filter(byLabels({ "kubernetes.io/service-name": name })),
});

export const endpointSlicesByServiceInjectionToken = endpointSlicesByService.injectionToken;

/**
 * Endpoints and slices share these columns, which is why they use only members of the common base
 * class. The kind column tells the two apart, and the text of the last one comes from each
 * object's own toString.
 */
const columns = [
  { id: "name", header: "Name", size: 200, renderValue: (each: KubeObject) => each.getName() },
  { id: "kind", header: "Kind", size: 130, renderValue: ({ kind }: KubeObject) => kind },
  { id: "endpoints", header: "Endpoints", renderValue: (each: KubeObject) => each.toString() },
];

/**
 * Lists the endpoints object first and its slices after it. Clicking a row opens the details of
 * that object in the same tab.
 */
export const EndpointsOfService = observer(
  ({ object, clusterId, tabId }: DetailsProps<Service>) => {
    const getEndpoints = useInject(endpointsByService.forInjectionToken, { clusterId });
    const getSlices = useInject(endpointSlicesByService.forInjectionToken, { clusterId });
    const show = useInjectDeferAwait(showKubeObjectDetailsPanelInjectionToken, tabId);
    const Replacement = useReplacement(serviceDetailsEndpointComponentInjectionToken);
    // One key serves both indexes, since they declare the same names. A missing namespace becomes
    // an empty string because the key needs a string.
    const service = { name: object.getName(), namespace: object.getNs() ?? "" };
    const endpoints = getEndpoints(service).get();

    // This return has to stay below the hooks, which React needs to run in the same order on each
    // render. The slices are read only after it, so a replacement does not make this component
    // observe them.
    if (Replacement) {
      return <Replacement endpoints={endpoints} clusterId={clusterId} tabId={tabId} />;
    }

    // The endpoints object may be absent while slices exist, or the reverse. Dropping undefined
    // lets the length test below cover both sources at once.
    const items: readonly KubeObject[] = [endpoints, ...getSlices(service).get()].filter(isDefined);

    return items.length === 0 ? (
      <NoItemsDetailItem>No endpoints</NoItemsDetailItem>
    ) : (
      <DetailItemTable
        items={items}
        columns={columns}
        getRowId={(each) => each.getId()}
        primaryColumnId="endpoints"
        onRowClick={({ selfLink }) => show({ clusterId, selfLink })}
      />
    );
  },
);

/**
 * Matches the labels of pods in the service's own namespace against its selector, since a service
 * selects no pods elsewhere.
 */
export const PodsOfService = observer(({ object, ...tab }: DetailsProps<Service>) => {
  const getPods = useInject(podsInNamespaceForInjectionToken, { clusterId: tab.clusterId });
  const pods = getPods({ namespace: object.getNs() ?? "" }).get();

  // Filtering happens in the observer and not in the index, so services of one namespace share one
  // pod lookup. A service without a selector passes an empty label set; the details panel avoids
  // that case by hiding this section.
  return <PodsTable pods={pods.filter(byLabels(object.spec.selector ?? {}))} {...tab} />;
});
