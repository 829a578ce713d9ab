import type { Condition } from "kubernetes-types/meta/v1.d.ts";

// What the objects of the Gateway API have in common

export const gatewayApiGroup = "gateway.networking.k8s.io";

/** Names an object. Each field that names one says what it is as long as the group and the kind are left out. */
export type GatewayReference = {
  readonly group?: string;
  readonly kind?: string;
  readonly name: string;
  readonly namespace?: string;
  /** A listener of a gateway, or a port of a service. */
  readonly sectionName?: string;
  readonly port?: number;
};

export type Conditions = { readonly conditions?: readonly Condition[] };

export const holds = (conditions: readonly Condition[], wanted: string): boolean =>
  conditions.some(({ type, status }) => type === wanted && status === "True");

/** The namespace only where it is another than that of who names the object: "infra/public" or "public". */
export const formatReference = (
  { name, namespace }: GatewayReference,
  ownNamespace: string | undefined,
): string => (namespace && namespace !== ownNamespace ? `${namespace}/${name}` : name);
