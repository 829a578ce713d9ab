/*
 * Reads routes of five protocols through one base class, which holds the logic for parents, rules
 * and backends. The classes at the end add the kind and the API path, and those for TCP and UDP
 * also go through a class that hides hostnames. Each is then declared as a namespaced kind of its
 * own. Parent references without a namespace mean that of the route, a rule that matching and
 * formatting have to share.
 */
import { KubeObject, type ResourceDescriptor } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import { type Conditions, formatReference, type GatewayReference } from "./references.ts";
import type { BackendReference, RouteRule } from "./route-rule.ts";

type RouteSpec = {
  readonly parentRefs: readonly GatewayReference[];
  readonly hostnames: readonly string[];
  readonly rules: readonly RouteRule[];
};

/** The status of a route at one of its parents, as the controller sees it. */
export type RouteParentStatus = Conditions & {
  readonly parentRef: GatewayReference;
  readonly controllerName?: string;
};

type RouteStatus = { readonly parents?: readonly RouteParentStatus[] };

/** Leads the traffic of gateways to services. There is one kind for each protocol. */
export class Route extends KubeObject<RouteSpec, RouteStatus> {
  static readonly namespaced = true;

  getParentRefs(): readonly GatewayReference[] {
    return this.spec.parentRefs ?? [];
  }

  getHostnames(): readonly string[] {
    return this.spec.hostnames ?? [];
  }

  getRules(): readonly RouteRule[] {
    return this.spec.rules ?? [];
  }

  getParentStatuses(): readonly RouteParentStatus[] {
    return this.status?.parents ?? [];
  }

  /**
   * Joins the backends of all rules in the order of the rules. A rule without backends adds
   * nothing, and a service that two rules name appears twice.
   */
  getBackendRefs(): readonly BackendReference[] {
    return this.getRules().flatMap(({ backendRefs = [] }) => backendRefs);
  }

  /** Whether it takes the traffic of a gateway. */
  hasParent({ name, namespace }: ResourceDescriptor): boolean {
    // One fitting reference is enough. For a route in "a", a parent gw without a namespace fits gw
    // in "a" but not gw in "b".
    return this.getParentRefs().some(
      (parent) => parent.name === name && (parent.namespace ?? this.getNs()) === namespace,
    );
  }

  /**
   * Keeps one entry for each reference, duplicates included, and adds the namespace only for
   * gateways elsewhere: "gw" or "b/gw".
   */
  getParentGatewayNames(): readonly string[] {
    return this.getParentRefs().map((parent) => formatReference(parent, this.getNs()));
  }
}

/** These protocols don't tell which host they want. */
class RouteWithoutHostnames extends Route {
  /**
   * Ignores the spec, so callers can ask any route for its hostnames without looking at its kind
   * first.
   */
  override getHostnames(): readonly string[] {
    return [];
  }
}

export class HTTPRoute extends Route {
  static readonly kind = "HTTPRoute";
  static readonly apiBase = "/apis/gateway.networking.k8s.io/v1/httproutes";
}

export class GRPCRoute extends Route {
  static readonly kind = "GRPCRoute";
  static readonly apiBase = "/apis/gateway.networking.k8s.io/v1/grpcroutes";
}

export class TLSRoute extends Route {
  static readonly kind = "TLSRoute";
  static readonly apiBase = "/apis/gateway.networking.k8s.io/v1/tlsroutes";
}

export class TCPRoute extends RouteWithoutHostnames {
  static readonly kind = "TCPRoute";
  static readonly apiBase = "/apis/gateway.networking.k8s.io/v1alpha2/tcproutes";
}

export class UDPRoute extends RouteWithoutHostnames {
  static readonly kind = "UDPRoute";
  static readonly apiBase = "/apis/gateway.networking.k8s.io/v1alpha2/udproutes";
}

/**
 * Shared by all five declarations, so a change here affects each of the kinds below.
 */
const options = { api: { checkPreferredVersion: true } };

export const httpRoutesKindBunch = declareNamespacedKind(HTTPRoute, options);
export const grpcRoutesKindBunch = declareNamespacedKind(GRPCRoute, options);
export const tlsRoutesKindBunch = declareNamespacedKind(TLSRoute, options);
export const tcpRoutesKindBunch = declareNamespacedKind(TCPRoute, options);
export const udpRoutesKindBunch = declareNamespacedKind(UDPRoute, options);
