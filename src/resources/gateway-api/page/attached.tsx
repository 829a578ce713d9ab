/*
 * Finds and shows what hangs on a gateway or on a gateway class: the routes that name the gateway
 * as parent, and the gateways that name the class. Each relation is an index over stores, and a
 * component reads it with the object's name and draws either a table or a line saying there is
 * nothing. As the components are observers, the tables follow the stores.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { tolerate } from "#core/utilities/values/tolerate.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import { type Gateway, gatewaysKindBunch } from "#kube/kinds/gateway-api/gateway.ts";
import type { GatewayClass } from "#kube/kinds/gateway-api/gateway-class.ts";
import {
  grpcRoutesKindBunch,
  httpRoutesKindBunch,
  type Route,
  tcpRoutesKindBunch,
  tlsRoutesKindBunch,
  udpRoutesKindBunch,
} from "#kube/kinds/gateway-api/routes.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DetailItemKubeObjectTable } from "#resources/details/page/detail-item-table.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { getConditionStatus, getRouteStatus } from "./statuses.ts";

// What depends on a gateway, and on a class of them

export const routesOfGateway = declareIndex({
  id: "routes-of-gateway",
  names: ["gatewayName", "gatewayNamespace"],
  stores: [
    httpRoutesKindBunch.storeInjectionToken,
    grpcRoutesKindBunch.storeInjectionToken,
    tlsRoutesKindBunch.storeInjectionToken,
    tcpRoutesKindBunch.storeInjectionToken,
    udpRoutesKindBunch.storeInjectionToken,
  ],
  // Merges the five stores in the order above, then keeps the routes with this gateway as parent.
  // Name and namespace must both be given, since gateways in different namespaces may share a
  // name.
  find: (stores, { gatewayName, gatewayNamespace }): readonly Route[] =>
    stores
      .flatMap((store): readonly Route[] => store.items)
      .filter(
        tolerate((route) => route.hasParent({ name: gatewayName, namespace: gatewayNamespace })),
      ),
});

/**
 * Routes of several kinds and namespaces share the table, so both are told in columns.
 */
const routeColumns = [
  { id: "kind", header: "Kind", size: 110, renderValue: ({ kind }: Route) => kind },
  {
    id: "namespace",
    header: "Namespace",
    size: 140,
    renderValue: (route: Route) => route.getNs(),
  },
  {
    id: "status",
    header: "Status",
    size: 110,
    getSortValue: getRouteStatus,
    // The cell is an element, which has no order of its own; sorting therefore uses the status
    // text through getSortValue.
    renderValue: (route: Route) => <StatusText status={getRouteStatus(route)} />,
  },
];

export const RoutesOfGateway = observer(({ object, ...tab }: DetailsProps<Gateway>) => {
  const getRoutes = useInject(routesOfGateway.forInjectionToken, tab);
  // The argument's keys must be the names that the index declares.
  const routes = getRoutes({
    gatewayName: object.getName(),
    gatewayNamespace: object.getNs() ?? "",
  }).get();

  return routes.length === 0 ? (
    <NoItemsDetailItem>No routes</NoItemsDetailItem>
  ) : (
    <DetailItemKubeObjectTable objects={routes} columns={routeColumns} {...tab} />
  );
});

export const gatewaysOfClass = declareIndex({
  id: "gateways-of-class",
  names: ["gatewayClass"],
  stores: [gatewaysKindBunch.storeInjectionToken],
  // Gateway classes belong to no namespace, so the name alone identifies one, and gateways of any
  // namespace in the store can match.
  find: ([gateways], { gatewayClass }) =>
    gateways.items.filter((gateway) => gateway.getGatewayClassName() === gatewayClass),
});

const gatewayColumns = [
  {
    id: "namespace",
    header: "Namespace",
    size: 160,
    renderValue: (gateway: Gateway) => gateway.getNs(),
  },
  {
    id: "status",
    header: "Status",
    size: 145,
    // Of the gateway's conditions, "Programmed" decides the status shown.
    renderValue: (gateway: Gateway) => (
      <StatusText status={getConditionStatus(gateway.getConditions(), "Programmed")} />
    ),
  },
];

export const GatewaysOfClass = observer(({ object, ...tab }: DetailsProps<GatewayClass>) => {
  const getGateways = useInject(gatewaysOfClass.forInjectionToken, tab);
  const gateways = getGateways({ gatewayClass: object.getName() }).get();

  return gateways.length === 0 ? (
    <NoItemsDetailItem>No gateways</NoItemsDetailItem>
  ) : (
    <DetailItemKubeObjectTable objects={gateways} columns={gatewayColumns} {...tab} />
  );
});
