import {
  EndpointSlice,
  endpointSliceStoreInjectionToken,
} from "#kube/kinds/endpoint-slice/endpoint-slice.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const endpointSlicesBunch = getKindList({
  id: "endpoint-slices",
  kindClass: EndpointSlice,
  storeInjectionToken: endpointSliceStoreInjectionToken,
  columns: [
    ["Address type", 110, (slice) => slice.addressType],
    ["Ports", 120, (slice) => slice.getPorts().map(({ port }) => port)],
    ["Endpoints", 280, (slice) => slice.getEndpoints().flatMap(({ addresses }) => addresses)],
  ],
});

export const endpointSlicesTableId = endpointSlicesBunch.kind;
export const endpointSlicesColumnInjectionToken =
  endpointSlicesBunch.contributables.columnInjectionToken;
