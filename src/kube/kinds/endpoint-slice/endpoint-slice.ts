/*
 * Models the slices that hold the network endpoints of a service, and declares their API and
 * store. Endpoints and ports stand at the top level of the object instead of in a spec, and the
 * getters read absent lists as empty.
 */
import type { Endpoint, EndpointPort } from "kubernetes-types/discovery/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class EndpointSlice extends KubeObject {
  static readonly kind = "EndpointSlice";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/discovery.k8s.io/v1/endpointslices";
  /** "IPv4", "IPv6" or "FQDN" */
  declare readonly addressType?: string;
  /**
   * `declare` emits no field, so a value set by the base constructor isn't overwritten with
   * undefined.
   */
  declare readonly endpoints?: readonly Endpoint[];
  declare readonly ports?: readonly EndpointPort[];

  getEndpoints(): readonly Endpoint[] {
    return this.endpoints ?? [];
  }

  /**
   * Only an explicit false excludes an endpoint; Kubernetes has an unknown readiness read as
   * ready.
   */
  getReadyEndpoints(): readonly Endpoint[] {
    return this.getEndpoints().filter(({ conditions }) => conditions?.ready !== false);
  }

  getPorts(): readonly EndpointPort[] {
    return this.ports ?? [];
  }

  /**
   * Joins each address with each port, ready or not: two addresses with ports 80 and 443 give four
   * texts. A port without a number shows as "-".
   */
  override toString(): string {
    const texts = this.getEndpoints().flatMap(({ addresses }) =>
      addresses.flatMap((address) => this.getPorts().map(({ port = "-" }) => `${address}:${port}`)),
    );

    return texts.join(", ") || "<none>";
  }
}

export const endpointSliceKindBunch = declareNamespacedKind(EndpointSlice, {
  api: { checkPreferredVersion: true },
});
export const endpointSliceApiInjectionToken = endpointSliceKindBunch.apiInjectionToken;
export const endpointSliceStoreInjectionToken = endpointSliceKindBunch.storeInjectionToken;
