/*
 * Builds the list and the details view of Endpoints objects. Both read the subsets of the object:
 * the list pairs addresses with ports, and the details view shows ports as a row and addresses as
 * a section. That section hands the subsets to a replacement component if there is one and
 * otherwise flattens them into one table that marks which addresses are ready.
 */
import type { EndpointAddress, ObjectReference } from "kubernetes-types/core/v1.d.ts";
import { observer } from "mobx-react";
import { type Endpoints, endpointsKindBunch } from "#kube/kinds/endpoints/endpoints.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { endpointDetailsSubsetComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { useReplacement } from "#resources/details/page/replaceable.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * Pairing happens within a subset, so its ports aren't combined with another subset's addresses.
 * Two addresses and two ports give four entries, and notReadyAddresses are left out.
 */
export const endpointsBunch = getKindList(endpointsKindBunch, {
  newObject: { template: "Endpoint" },
  columns: [
    [
      "Endpoints",
      320,
      (endpoints) =>
        endpoints
          .getEndpointSubsets()
          .flatMap(({ addresses, ports }) =>
            addresses.flatMap(({ ip }) => ports.map(({ port }) => `${ip}:${port}`)),
          ),
    ],
  ],
});

/**
 * The table id and the table kind are one value, read twice from kind.
 */
export const {
  kind: endpointsTableId,
  kind: endpointsTableKind,
  columnInjectionToken: endpointsColumnInjectionToken,
  showTabBunch: showEndpointsTabBunch,
  showTabInjectionToken: showEndpointsTabInjectionToken,
  navigationTargetKind: endpointsNavigationTargetKind,
  navigateToInjectionToken: navigateToEndpointsInjectionToken,
} = endpointsBunch;

/**
 * Readiness follows from which list of the subset an address is in, so it has to be added as a
 * field before the lists are merged.
 */
type Address = EndpointAddress & { readonly isReady: boolean };

/**
 * A missing target or kind ends the && early, so toLink isn't called without a kind.
 */
const linkToTarget = (target: ObjectReference | undefined, tab: ClusterTab) =>
  target?.kind && toLink("v1", target.kind, target.name, tab, target.namespace);

const getColumns = (tab: ClusterTab): readonly DetailItemColumn<Address>[] => [
  { id: "ip", header: "IP", size: 120, renderValue: ({ ip }) => ip },
  { id: "hostname", header: "Hostname", size: 110, renderValue: ({ hostname }) => hostname },
  { id: "target", header: "Target", renderValue: ({ targetRef }) => linkToTarget(targetRef, tab) },
  {
    id: "ready",
    header: "Ready",
    size: 80,
    renderValue: ({ isReady }) => (isReady ? "Yes" : "No"),
  },
];

/**
 * In the fallback table, the ready addresses of a subset come before its not ready ones, and
 * subsets follow one another in their own order.
 */
const Addresses = observer(({ object, ...tab }: DetailsProps<Endpoints>) => {
  const Subset = useReplacement(endpointDetailsSubsetComponentInjectionToken);
  const subsets = object.getEndpointSubsets();

  return Subset ? (
    subsets.map((subset, index) => <Subset key={String(index)} subset={subset} {...tab} />)
  ) : (
    <DetailItemTable
      items={subsets.flatMap(({ addresses, notReadyAddresses }) => [
        ...addresses.map((address) => ({ ...address, isReady: true })),
        ...notReadyAddresses.map((address) => ({ ...address, isReady: false })),
      ])}
      columns={getColumns(tab)}
      getRowId={({ ip }) => ip}
      primaryColumnId="target"
    />
  );
});

/**
 * Ports are listed subset by subset without merging, so a port that two subsets share appears
 * twice. An unnamed 80 without a protocol shows as 80/TCP.
 */
export const endpointsDetailsInjectable = getKindDetails(endpointsKindBunch, {
  firstRows: [
    [
      "Ports",
      ({ object }) =>
        object
          .getEndpointSubsets()
          .flatMap(({ ports }) =>
            ports.map(({ name, port, protocol = "TCP" }) =>
              [name, `${port}/${protocol}`].filter(Boolean).join(": "),
            ),
          ),
    ],
  ],
  sections: [
    {
      title: "Addresses",
      orderNumber: 10,
      Component: Addresses,
    },
  ],
});
