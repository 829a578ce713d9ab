import { uniq } from "es-toolkit";
import {
  GRPCRoute,
  grpcRoutesKindBunch,
  HTTPRoute,
  httpRoutesKindBunch,
  type Route,
  TCPRoute,
  TLSRoute,
  tcpRoutesKindBunch,
  tlsRoutesKindBunch,
  UDPRoute,
  udpRoutesKindBunch,
} from "#kube/kinds/gateway-api/routes.ts";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import type { ValueColumn } from "#resources/lists/page/value-columns.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import {
  grpcRoutesTableKind,
  httpRoutesTableKind,
  tcpRoutesTableKind,
  tlsRoutesTableKind,
  udpRoutesTableKind,
} from "../contracts.ts";
import { getRouteStatus } from "./statuses.ts";

const hostnamesColumn: ValueColumn<Route> = ["Hostnames", 200, (route) => route.getHostnames()];

const columns = [
  getStatusColumn(getRouteStatus),
  ["Gateways", 140, (route: Route) => route.getParentGatewayNames()],
  ageColumn,
  ["Backends", 200, (route: Route) => uniq(route.getBackendRefs().map(({ name }) => name))],
] as const;

export const {
  bunch: httpRoutesBunch,
  tableId: httpRoutesTableId,
  columnInjectionToken: httpRoutesColumnInjectionToken,
  showTabBunch: showHttpRoutesTabBunch,
  showTabInjectionToken: showHttpRoutesTabInjectionToken,
} = getKindView({
  id: httpRoutesTableKind,
  kindClass: HTTPRoute,
  storeInjectionToken: httpRoutesKindBunch.storeInjectionToken,
  columns: [hostnamesColumn, ...columns],
});

export const {
  bunch: grpcRoutesBunch,
  tableId: grpcRoutesTableId,
  columnInjectionToken: grpcRoutesColumnInjectionToken,
  showTabBunch: showGrpcRoutesTabBunch,
  showTabInjectionToken: showGrpcRoutesTabInjectionToken,
} = getKindView({
  id: grpcRoutesTableKind,
  kindClass: GRPCRoute,
  storeInjectionToken: grpcRoutesKindBunch.storeInjectionToken,
  columns: [hostnamesColumn, ...columns],
});

export const {
  bunch: tlsRoutesBunch,
  tableId: tlsRoutesTableId,
  columnInjectionToken: tlsRoutesColumnInjectionToken,
  showTabBunch: showTlsRoutesTabBunch,
  showTabInjectionToken: showTlsRoutesTabInjectionToken,
} = getKindView({
  id: tlsRoutesTableKind,
  kindClass: TLSRoute,
  storeInjectionToken: tlsRoutesKindBunch.storeInjectionToken,
  columns: [hostnamesColumn, ...columns],
});

export const {
  bunch: tcpRoutesBunch,
  tableId: tcpRoutesTableId,
  columnInjectionToken: tcpRoutesColumnInjectionToken,
  showTabBunch: showTcpRoutesTabBunch,
  showTabInjectionToken: showTcpRoutesTabInjectionToken,
} = getKindView({
  id: tcpRoutesTableKind,
  kindClass: TCPRoute,
  storeInjectionToken: tcpRoutesKindBunch.storeInjectionToken,
  columns: columns,
});

export const {
  bunch: udpRoutesBunch,
  tableId: udpRoutesTableId,
  columnInjectionToken: udpRoutesColumnInjectionToken,
  showTabBunch: showUdpRoutesTabBunch,
  showTabInjectionToken: showUdpRoutesTabInjectionToken,
} = getKindView({
  id: udpRoutesTableKind,
  kindClass: UDPRoute,
  storeInjectionToken: udpRoutesKindBunch.storeInjectionToken,
  columns: columns,
});
