/*
 * Models the older endpoints objects, where addresses and ports are grouped in subsets, and
 * declares their API and store. The subsets are first filled up with empty lists, so that the text
 * form can be built without checks for absent parts.
 */
import type { EndpointAddress, EndpointPort, EndpointSubset } from "kubernetes-types/core/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class Endpoints extends KubeObject {
  static readonly kind = "Endpoints";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/endpoints";
  declare readonly subsets?: readonly EndpointSubset[];

  /**
   * Makes new objects and leaves the original subsets as they are.
   */
  getEndpointSubsets(): readonly Required<EndpointSubset>[] {
    return (this.subsets ?? []).map(({ addresses = [], notReadyAddresses = [], ports = [] }) => ({
      addresses,
      notReadyAddresses,
      ports,
    }));
  }

  /** The addresses that answer, each with every port. */
  override toString(): string {
    return this.getEndpointSubsets().map(toText).join(", ") || "<none>";
  }
}

export const endpointsKindBunch = declareNamespacedKind(Endpoints);
export const endpointsApiInjectionToken = endpointsKindBunch.apiInjectionToken;
export const endpointsStoreInjectionToken = endpointsKindBunch.storeInjectionToken;

/**
 * Addresses a and b with ports 80 and 443 give "a:80, a:443, b:80, b:443". Without ports the bare
 * addresses are listed, as they would otherwise vanish from the text.
 */
const toText = ({ addresses, ports }: Required<EndpointSubset>) =>
  addresses
    .flatMap(({ ip }: EndpointAddress) =>
      ports.length > 0 ? ports.map(({ port }: EndpointPort) => `${ip}:${port}`) : [ip],
    )
    .join(", ");
