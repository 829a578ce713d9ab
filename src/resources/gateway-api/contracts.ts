/*
 * Gives each list of the Gateway API a table kind that ties its id to the type of its rows. The
 * kinds are imported as types only, so using these constants doesn't load the classes. Each is
 * made in two calls: the first fixes the row type, and the second takes the id, which leaves
 * TypeScript free to infer from it, as it can't infer just part of a list of type arguments.
 */
import type { BackendTLSPolicy } from "#kube/kinds/gateway-api/backend-tls-policy.ts";
import type { Gateway } from "#kube/kinds/gateway-api/gateway.ts";
import type { GatewayClass } from "#kube/kinds/gateway-api/gateway-class.ts";
import type { ListenerSet } from "#kube/kinds/gateway-api/listener-set.ts";
import type { ReferenceGrant } from "#kube/kinds/gateway-api/reference-grant.ts";
import type {
  GRPCRoute,
  HTTPRoute,
  TCPRoute,
  TLSRoute,
  UDPRoute,
} from "#kube/kinds/gateway-api/routes.ts";
import { getTableKind } from "#ui/components/table/contracts.ts";

// The lists of the Gateway API's kinds, for those who add columns and toolbar items to them

export const backendTlsPoliciesTableKind = getTableKind<BackendTLSPolicy>()("backend-tls-policies");
export const gatewayClassesTableKind = getTableKind<GatewayClass>()("gateway-classes");
export const gatewaysTableKind = getTableKind<Gateway>()("gateways");
export const grpcRoutesTableKind = getTableKind<GRPCRoute>()("grpc-routes");
export const httpRoutesTableKind = getTableKind<HTTPRoute>()("http-routes");
export const listenerSetsTableKind = getTableKind<ListenerSet>()("listener-sets");
export const referenceGrantsTableKind = getTableKind<ReferenceGrant>()("reference-grants");
export const tcpRoutesTableKind = getTableKind<TCPRoute>()("tcp-routes");
export const tlsRoutesTableKind = getTableKind<TLSRoute>()("tls-routes");
export const udpRoutesTableKind = getTableKind<UDPRoute>()("udp-routes");
