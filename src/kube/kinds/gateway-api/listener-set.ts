/*
 * Reads a set of listeners that lives outside its gateway and points to it by a parent reference.
 * Listeners and their statuses have the types of a gateway's own, so routes are counted by the
 * same function. Where the reference leaves out the namespace, that of the set is meant, both in
 * the text and in the comparison.
 */
import type { Condition } from "kubernetes-types/meta/v1.d.ts";
import { KubeObject, type ResourceDescriptor } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import {
  countAttachedRoutes,
  type GatewayListener,
  type GatewayListenerStatus,
} from "./gateway.ts";
import { type Conditions, formatReference, type GatewayReference } from "./references.ts";

type ListenerSetSpec = {
  readonly parentRef: GatewayReference;
  readonly listeners: readonly GatewayListener[];
};

type ListenerSetStatus = Conditions & { readonly listeners?: readonly GatewayListenerStatus[] };

/** Gives a gateway more listeners. */
export class ListenerSet extends KubeObject<ListenerSetSpec, ListenerSetStatus> {
  static readonly kind = "ListenerSet";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/gateway.networking.k8s.io/v1/listenersets";

  getParentRef(): GatewayReference | undefined {
    return this.spec.parentRef;
  }

  /**
   * For a set in "a", a parent gw in "a" gives "gw" and one in "infra" gives "infra/gw". Without a
   * parent the text is empty.
   */
  getParentGatewayName(): string {
    const parent = this.getParentRef();

    return parent ? formatReference(parent, this.getNs()) : "";
  }

  getListeners(): readonly GatewayListener[] {
    return this.spec.listeners ?? [];
  }

  getListenerStatuses(): readonly GatewayListenerStatus[] {
    return this.status?.listeners ?? [];
  }

  getConditions(): readonly Condition[] {
    return this.status?.conditions ?? [];
  }

  getAttachedRouteCount(): number {
    return countAttachedRoutes(this.getListenerStatuses());
  }

  /**
   * The descriptor is that of the gateway, and the answer is whether this set belongs to it.
   * Without a parent, the comparison of names already fails.
   */
  isParentOf({ name, namespace }: ResourceDescriptor): boolean {
    const parent = this.getParentRef();

    return parent?.name === name && (parent.namespace ?? this.getNs()) === namespace;
  }
}

export const listenerSetsKindBunch = declareNamespacedKind(ListenerSet, {
  api: { checkPreferredVersion: true },
});
