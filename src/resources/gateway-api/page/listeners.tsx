/*
 * Shows one listener as drawer rows, merging what its spec asks for with what the controller
 * reports in its status. Small helpers turn the allowed routes into text and fill in what the spec
 * leaves out. The status may be missing altogether, and rows without a value are mostly left out
 * rather than shown empty.
 */
import type { ReactNode } from "react";
import type { GatewayListener, GatewayListenerStatus } from "#kube/kinds/gateway-api/gateway.ts";
import { gatewayApiGroup } from "#kube/kinds/gateway-api/references.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { toConditions, toLines } from "#resources/details/page/values.tsx";
import { DrawerItem, DrawerItemLabels, DrawerSubTitle } from "#ui/components/drawer/rows.tsx";
import { toReferenceLink, toSecret } from "./reference-link.tsx";

/**
 * Taken from the listener type by index, so it includes undefined; the helpers strip that with
 * NonNullable and use an empty object as default.
 */
type AllowedRoutes = GatewayListener["allowedRoutes"];

/**
 * "Same" is what the Gateway API assumes when a listener doesn't say which namespaces may attach
 * routes. Only "Selector" needs more than its own word, as its selector is what decides.
 */
const describeNamespaces = ({ namespaces }: NonNullable<AllowedRoutes> = {}) =>
  namespaces?.from === "Selector"
    ? `With ${formatSelector(namespaces.selector)}`
    : (namespaces?.from ?? "Same");

/**
 * Gives an empty string when the listener names no kinds, which makes the caller leave the row
 * out.
 */
const describeKinds = (
  { kinds = [] }: NonNullable<AllowedRoutes> = {},
  status: GatewayListenerStatus | undefined,
) =>
  kinds
    .map(({ kind, group = gatewayApiGroup }) => {
      // Without supportedKinds in the status, the kind is compared with itself and so passes:
      // nothing is flagged before the controller has reported. An empty list, by contrast, flags
      // every kind. Groups left out on either side count as the Gateway API group. With HTTPRoute
      // allowed and only TCPRoute supported, the text is "HTTPRoute (not supported by
      // controller)".
      const isSupported = (status?.supportedKinds ?? [{ kind, group }]).some(
        (supported) => supported.kind === kind && (supported.group ?? gatewayApiGroup) === group,
      );

      return isSupported ? kind : `${kind} (not supported by controller)`;
    })
    .join(", ");

/** A port that takes traffic, and what its controller says to it. */
export const GatewayListenerDetails = ({
  listener: { name, protocol, port, hostname, allowedRoutes, tls },
  status,
  namespace,
  source,
  ...tab
}: ClusterTab & {
  readonly listener: GatewayListener;
  readonly status: GatewayListenerStatus | undefined;
  /** That of the object with the listener. */
  readonly namespace: string | undefined;
  /** That object, where it is not the one whose details these are. */
  readonly source?: ReactNode;
}) => {
  const kinds = describeKinds(allowedRoutes, status);

  // The status is optional throughout, so a listener without one shows 0 attached routes and no
  // conditions. The TLS mode falls back to "Terminate", the API's default. Certificate references
  // that name no kind are taken for Secrets in the namespace of the object that holds the
  // listener, which for a listener set may differ from the gateway's.
  return (
    <>
      {source && <DrawerItem name="Source">{source}</DrawerItem>}
      <DrawerSubTitle>{name}</DrawerSubTitle>
      <DrawerItem name="Protocol">{protocol}</DrawerItem>
      <DrawerItem name="Port">{port}</DrawerItem>
      {hostname && <DrawerItem name="Hostname">{hostname}</DrawerItem>}
      <DrawerItem name="Attached Routes">{status?.attachedRoutes ?? 0}</DrawerItem>
      <DrawerItem name="Allowed Route Namespaces">{describeNamespaces(allowedRoutes)}</DrawerItem>
      {kinds && <DrawerItem name="Allowed Route Kinds">{kinds}</DrawerItem>}
      {tls && (
        <>
          <DrawerItem name="TLS Mode">{tls.mode ?? "Terminate"}</DrawerItem>
          {tls.certificateRefs && (
            <DrawerItem name="Certificates">
              {toLines(
                tls.certificateRefs.map((reference) =>
                  toReferenceLink(reference, toSecret, namespace, tab),
                ),
              )}
            </DrawerItem>
          )}
          <DrawerItemLabels name="TLS Options" labels={tls.options} />
        </>
      )}
      {status?.conditions && status.conditions.length > 0 && (
        <DrawerItem name="Conditions">{toConditions(status.conditions)}</DrawerItem>
      )}
    </>
  );
};
