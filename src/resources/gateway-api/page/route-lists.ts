/*
 * Declares the list views of the five kinds of route. They share one set of columns, which HTTP,
 * gRPC and TLS routes precede with their hostnames. Each view is then split into exports of its
 * own.
 */
import { uniq } from "es-toolkit";
import {
  grpcRoutesKindBunch,
  httpRoutesKindBunch,
  type Route,
  tcpRoutesKindBunch,
  tlsRoutesKindBunch,
  udpRoutesKindBunch,
} from "#kube/kinds/gateway-api/routes.ts";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import type { ValueColumn } from "#resources/lists/page/value-columns.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { getRouteStatus } from "./statuses.ts";

/**
 * Kept apart from the shared columns because TCP and UDP routes have no hostnames to match on.
 */
const hostnamesColumn: ValueColumn<Route> = ["Hostnames", 200, (route) => route.getHostnames()];

/**
 * Backends are gathered over the rules of a route and each name is shown once: rules that send to
 * "api", "api" and "web" give "api" and "web". Only names are compared, so services of the same
 * name in different namespaces become one entry. The const assertion keeps the entries as tuples
 * rather than widening them to arrays.
 */
const columns = [
  getStatusColumn(getRouteStatus),
  ["Gateways", 140, (route: Route) => route.getParentGatewayNames()],
  ageColumn,
  ["Backends", 200, (route: Route) => uniq(route.getBackendRefs().map(({ name }) => name))],
] as const;

/**
 * Spreading makes a new array, so the shared columns stay as they are for the other views.
 */
export const httpRoutesBunch = getKindView(httpRoutesKindBunch, {
  columns: [hostnamesColumn, ...columns],
});

/**
 * As in the other views here, table id and table kind are the same value.
 */
export const {
  kind: httpRoutesTableId,
  kind: httpRoutesTableKind,
  columnInjectionToken: httpRoutesColumnInjectionToken,
  showTabBunch: showHttpRoutesTabBunch,
  showTabInjectionToken: showHttpRoutesTabInjectionToken,
} = httpRoutesBunch;

export const grpcRoutesBunch = getKindView(grpcRoutesKindBunch, {
  columns: [hostnamesColumn, ...columns],
});

export const {
  kind: grpcRoutesTableId,
  kind: grpcRoutesTableKind,
  columnInjectionToken: grpcRoutesColumnInjectionToken,
  showTabBunch: showGrpcRoutesTabBunch,
  showTabInjectionToken: showGrpcRoutesTabInjectionToken,
} = grpcRoutesBunch;

export const tlsRoutesBunch = getKindView(tlsRoutesKindBunch, {
  columns: [hostnamesColumn, ...columns],
});

export const {
  kind: tlsRoutesTableId,
  kind: tlsRoutesTableKind,
  columnInjectionToken: tlsRoutesColumnInjectionToken,
  showTabBunch: showTlsRoutesTabBunch,
  showTabInjectionToken: showTlsRoutesTabInjectionToken,
} = tlsRoutesBunch;

/**
 * TCP and UDP routes take the shared columns as they are, so a column added there shows up in all
 * five views.
 */
export const tcpRoutesBunch = getKindView(tcpRoutesKindBunch, {
  columns: columns,
});

export const {
  kind: tcpRoutesTableId,
  kind: tcpRoutesTableKind,
  columnInjectionToken: tcpRoutesColumnInjectionToken,
  showTabBunch: showTcpRoutesTabBunch,
  showTabInjectionToken: showTcpRoutesTabInjectionToken,
} = tcpRoutesBunch;

export const udpRoutesBunch = getKindView(udpRoutesKindBunch, {
  columns: columns,
});

export const {
  kind: udpRoutesTableId,
  kind: udpRoutesTableKind,
  columnInjectionToken: udpRoutesColumnInjectionToken,
  showTabBunch: showUdpRoutesTabBunch,
  showTabInjectionToken: showUdpRoutesTabInjectionToken,
} = udpRoutesBunch;
