/*
 * Defines the EndpointSlice list and exports its table, tab and navigation tokens. The endpoints
 * and ports columns show text but sort by count.
 */
import {
  type EndpointSlice,
  endpointSliceKindBunch,
} from "#kube/kinds/endpoint-slice/endpoint-slice.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * Joining an empty list gives an empty text, which || replaces with a dash. A port entry with
 * neither number nor protocol shows as -/TCP.
 */
const getPorts = (slice: EndpointSlice) =>
  slice
    .getPorts()
    .map(({ port = "-", protocol = "TCP" }) => `${port}/${protocol}`)
    .join(", ") || "-";

export const endpointSlicesBunch = getKindList(endpointSliceKindBunch, {
  columns: [
    ["Address Type", 120, (slice) => slice.addressType],
    {
      id: "endpoints",
      header: "Endpoints",
      size: 380,
      content: String,
      rawContent: String,
      // The cell text comes from the slice's own string conversion, whereas the order counts just
      // the ready endpoints.
      sortingCallback: (slice) => slice.getReadyEndpoints().length,
    },
    {
      id: "ports",
      header: "Ports",
      size: 160,
      content: getPorts,
      rawContent: getPorts,
      sortingCallback: (slice) => slice.getPorts().length,
    },
  ],
});

export const {
  kind: endpointSlicesTableId,
  kind: endpointSlicesTableKind,
  columnInjectionToken: endpointSlicesColumnInjectionToken,
  showTabBunch: showEndpointSlicesTabBunch,
  showTabInjectionToken: showEndpointSlicesTabInjectionToken,
  navigationTargetKind: endpointSlicesNavigationTargetKind,
  navigateToInjectionToken: navigateToEndpointSlicesInjectionToken,
} = endpointSlicesBunch;
