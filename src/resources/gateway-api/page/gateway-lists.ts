/*
 * Declares the list views of gateway classes, gateways and listener sets. Each is made by
 * getKindView from a kind and its columns, then taken apart into separately named exports for the
 * table id, the columns token and the tab. Status columns boil the conditions down to one word
 * through getConditionStatus, and reference columns describe the object to link to by version,
 * kind, name and, where it has one, namespace.
 */
import { Gateway, gatewaysKindBunch } from "#kube/kinds/gateway-api/gateway.ts";
import { GatewayClass, gatewayClassesKindBunch } from "#kube/kinds/gateway-api/gateway-class.ts";
import { type ListenerSet, listenerSetsKindBunch } from "#kube/kinds/gateway-api/listener-set.ts";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { getConditionStatus } from "./statuses.ts";

/**
 * Goes into the references to both GatewayClass and Gateway below, so both columns look for their
 * targets under this version.
 */
const gatewayApiVersion = "gateway.networking.k8s.io/v1";

/**
 * A class counts as good once it is "Accepted". A condition that is absent, or neither "True" nor
 * "False", reads "Pending".
 */
export const gatewayClassesBunch = getKindView(gatewayClassesKindBunch, {
  columns: [
    ["Controller", 260, (gatewayClass) => gatewayClass.getControllerName()],
    ["Description", 260, (gatewayClass) => gatewayClass.getDescription()],
    getStatusColumn((gatewayClass: GatewayClass) =>
      getConditionStatus(gatewayClass.getConditions(), "Accepted"),
    ),
  ],
});

/**
 * The table id and the table kind are both taken from kind, so they are the same value under two
 * names; the same holds for the other views here.
 */
export const {
  kind: gatewayClassesTableId,
  kind: gatewayClassesTableKind,
  columnInjectionToken: gatewayClassesColumnInjectionToken,
  showTabBunch: showGatewayClassesTabBunch,
  showTabInjectionToken: showGatewayClassesTabInjectionToken,
} = gatewayClassesBunch;

/**
 * The status follows "Programmed" rather than "Accepted", so a gateway that is accepted but whose
 * "Programmed" condition is "False" reads "Not Programmed". A gateway without a class gives an
 * empty name to the Class column. Listeners appear as protocol and port, such as "HTTP 80".
 */
export const gatewaysBunch = getKindView(gatewaysKindBunch, {
  columns: [
    getReferenceColumn("Class", 120, (gateway: Gateway) => ({
      apiVersion: gatewayApiVersion,
      kind: GatewayClass.kind,
      name: gateway.getGatewayClassName() ?? "",
    })),
    ["Addresses", 130, (gateway) => gateway.getAddressStrings()],
    getStatusColumn(
      (gateway: Gateway) => getConditionStatus(gateway.getConditions(), "Programmed"),
      { size: 145 },
    ),
    ["Routes", 80, (gateway) => gateway.getTotalAttachedRoutes()],
    ageColumn,
    [
      "Listeners",
      160,
      (gateway) => gateway.getListeners().map(({ protocol, port }) => `${protocol} ${port}`),
    ],
  ],
});

export const {
  kind: gatewaysTableId,
  kind: gatewaysTableKind,
  columnInjectionToken: gatewaysColumnInjectionToken,
  showTabBunch: showGatewaysTabBunch,
  showTabInjectionToken: showGatewaysTabInjectionToken,
} = gatewaysBunch;

/**
 * The parent's namespace falls back to that of the listener set, as in its details, so a set in
 * "apps" whose parent is just "web" points to "web" in "apps". Without a parent the name is empty.
 */
export const listenerSetsBunch = getKindView(listenerSetsKindBunch, {
  columns: [
    getReferenceColumn("Gateway", 180, (listenerSet: ListenerSet) => ({
      apiVersion: gatewayApiVersion,
      kind: Gateway.kind,
      name: listenerSet.getParentRef()?.name ?? "",
      namespace: listenerSet.getParentRef()?.namespace ?? listenerSet.getNs(),
    })),
    getStatusColumn(
      (listenerSet: ListenerSet) => getConditionStatus(listenerSet.getConditions(), "Programmed"),
      { size: 145 },
    ),
    ["Routes", 80, (listenerSet) => listenerSet.getAttachedRouteCount()],
    ageColumn,
    [
      "Listeners",
      160,
      (listenerSet) =>
        listenerSet.getListeners().map(({ protocol, port }) => `${protocol} ${port}`),
    ],
  ],
});

export const {
  kind: listenerSetsTableId,
  kind: listenerSetsTableKind,
  columnInjectionToken: listenerSetsColumnInjectionToken,
  showTabBunch: showListenerSetsTabBunch,
  showTabInjectionToken: showListenerSetsTabInjectionToken,
} = listenerSetsBunch;
