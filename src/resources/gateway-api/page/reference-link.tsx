import type { ReactNode } from "react";
import { type GatewayReference, gatewayApiGroup } from "#kube/kinds/gateway-api/references.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { toLink } from "#resources/details/page/values.tsx";

/** What a reference means that leaves out its group or kind. */
type Defaults = { readonly group: string; readonly kind: string };

export const toGateway: Defaults = { group: gatewayApiGroup, kind: "Gateway" };
export const toService: Defaults = { group: "", kind: "Service" };
export const toSecret: Defaults = { group: "", kind: "Secret" };
export const toConfigMap: Defaults = { group: "", kind: "ConfigMap" };

/** Leads to what a field names. The namespace is that of the object with the field, unless it names another. */
export const toReferenceLink = (
  reference: GatewayReference,
  defaults: Defaults,
  namespace: string | undefined,
  tab: ClusterTab,
): ReactNode => {
  const group = reference.group ?? defaults.group;

  return toLink(
    group ? `${group}/v1` : "v1",
    reference.kind || defaults.kind,
    reference.name,
    tab,
    reference.namespace ?? namespace,
  );
};
