/*
 * Lays out the details view of an EndpointSlice: address type and ports as rows, then a table of
 * its endpoints. The columns are built for the tab at hand, because the links to targets and nodes
 * need it.
 */
import type { Endpoint } from "kubernetes-types/discovery/v1.d.ts";
import { endpointSliceKindBunch } from "#kube/kinds/endpoint-slice/endpoint-slice.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLink } from "#resources/details/page/values.tsx";

const getColumns = (tab: ClusterTab): readonly DetailItemColumn<Endpoint>[] => [
  {
    id: "addresses",
    header: "Addresses",
    size: 120,
    renderValue: ({ addresses }) => addresses.join(", "),
  },
  {
    id: "target",
    header: "Target",
    // An endpoint without a target, or with one that has no kind, gives no link.
    renderValue: ({ targetRef }) =>
      targetRef?.kind && toLink("v1", targetRef.kind, targetRef.name, tab, targetRef.namespace),
  },
  {
    id: "node",
    header: "Node",
    size: 120,
    renderValue: ({ nodeName }) => toLink("v1", "Node", nodeName, tab),
  },
  {
    id: "ready",
    header: "Ready",
    size: 80,
    // Only an explicit false counts as not ready; missing conditions or an unset ready show Yes.
    renderValue: ({ conditions }) => (conditions?.ready === false ? "No" : "Yes"),
  },
];

/**
 * Port defaults apply to undefined fields, and an absent name is filtered out: http on 80 without
 * a protocol gives http: 80/TCP, and the same port without a name gives 80/TCP.
 */
export const endpointSliceDetailsInjectable = getKindDetails(endpointSliceKindBunch, {
  firstRows: [
    ["Address Type", ({ object }) => object.addressType],
    [
      "Ports",
      ({ object }) =>
        object
          .getPorts()
          .map(({ name, port = "-", protocol = "TCP" }) =>
            [name, `${port}/${protocol}`].filter(Boolean).join(": "),
          ),
    ],
  ],
  sections: [
    {
      title: "Endpoints",
      orderNumber: 10,
      Component: ({ object, ...tab }) => (
        <DetailItemTable
          items={object.getEndpoints()}
          columns={getColumns(tab)}
          getRowId={({ addresses }) => addresses.join()}
          primaryColumnId="target"
        />
      ),
    },
  ],
});
