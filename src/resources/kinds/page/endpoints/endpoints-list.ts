/*
 * Defines the Endpoints list, whose own column pairs the addresses of a subset with its ports, and
 * exports the table id and column token.
 */
import { Endpoints, endpointsStoreInjectionToken } from "#kube/kinds/endpoints/endpoints.ts";
import { endpointsTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * Two addresses with two ports give four entries, and a subset without ports gives none.
 */
export const endpointsBunch = getKindList({
  id: endpointsTableKind,
  kindClass: Endpoints,
  storeInjectionToken: endpointsStoreInjectionToken,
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

export const endpointsTableId = endpointsBunch.kind;
export const endpointsColumnInjectionToken = endpointsBunch.contributables.columnInjectionToken;
