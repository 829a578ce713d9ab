/*
 * Reads the listeners that a gateway asks for in its spec and what has become of them according to
 * its status. Both sides are kept apart: the status may be missing altogether, in which case its
 * getters give empty lists, the conditions count as not met and the number of routes is 0. The
 * listener types and the counting of routes are exported because listener sets have listeners of
 * the same form.
 */
import { sumBy } from "es-toolkit";
import type { Condition, LabelSelector } from "kubernetes-types/meta/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import { type Conditions, type GatewayReference, holds } from "./references.ts";

type RouteKind = { readonly group?: string; readonly kind: string };

/** A port that a gateway takes traffic at. */
export type GatewayListener = {
  readonly name: string;
  readonly protocol: string;
  readonly port: number;
  readonly hostname?: string;
  readonly allowedRoutes?: {
    readonly namespaces?: { readonly from?: string; readonly selector?: LabelSelector };
    readonly kinds?: readonly RouteKind[];
  };
  readonly tls?: {
    readonly mode?: string;
    readonly certificateRefs?: readonly GatewayReference[];
    readonly options?: Readonly<Record<string, string>>;
  };
};

/**
 * The name ties a status to the listener of that name in the spec; nothing here relies on both
 * lists having the same order.
 */
export type GatewayListenerStatus = Conditions & {
  readonly name: string;
  readonly attachedRoutes?: number;
  readonly supportedKinds?: readonly RouteKind[];
};

export type GatewayAddress = { readonly type?: string; readonly value: string };

type GatewaySpec = {
  readonly gatewayClassName: string;
  readonly listeners: readonly GatewayListener[];
};

type GatewayStatus = Conditions & {
  readonly addresses?: readonly GatewayAddress[];
  readonly listeners?: readonly GatewayListenerStatus[];
};

/**
 * A listener that reports no number adds 0, so the sum can't become NaN: 3, none and 2 make 5. A
 * route attached to two listeners is counted at both.
 */
export const countAttachedRoutes = (statuses: readonly GatewayListenerStatus[]): number =>
  sumBy([...statuses], ({ attachedRoutes = 0 }) => attachedRoutes);

export class Gateway extends KubeObject<GatewaySpec, GatewayStatus> {
  static readonly kind = "Gateway";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/gateway.networking.k8s.io/v1/gateways";

  getGatewayClassName(): string | undefined {
    return this.spec.gatewayClassName;
  }

  getListeners(): readonly GatewayListener[] {
    return this.spec.listeners ?? [];
  }

  getAddresses(): readonly GatewayAddress[] {
    return this.status?.addresses ?? [];
  }

  getAddressStrings(): readonly string[] {
    return this.getAddresses().map(({ value }) => value);
  }

  getListenerStatuses(): readonly GatewayListenerStatus[] {
    return this.status?.listeners ?? [];
  }

  getConditions(): readonly Condition[] {
    return this.status?.conditions ?? [];
  }

  /**
   * Needs a condition of this type with the status "True"; "False", "Unknown" and a missing
   * condition all give false.
   */
  isProgrammed(): boolean {
    return holds(this.getConditions(), "Programmed");
  }

  isAccepted(): boolean {
    return holds(this.getConditions(), "Accepted");
  }

  getTotalAttachedRoutes(): number {
    return countAttachedRoutes(this.getListenerStatuses());
  }
}

export const gatewaysKindBunch = declareNamespacedKind(Gateway, {
  api: { checkPreferredVersion: true },
});
