/*
 * Builds the details of gateway classes, gateways and listener sets by handing rows and sections
 * to getKindDetails. A gateway's Listeners section joins two sources: the gateway's own listeners
 * and those of the listener sets that name it as parent, which it finds through an index over the
 * listener set store. Both go through the same Listeners component, which pairs each listener with
 * its status by name. A listener set's own details reuse that component for their section.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { tolerate } from "#core/utilities/values/tolerate.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import { type Gateway, gatewaysKindBunch } from "#kube/kinds/gateway-api/gateway.ts";
import { gatewayClassesKindBunch } from "#kube/kinds/gateway-api/gateway-class.ts";
import { type ListenerSet, listenerSetsKindBunch } from "#kube/kinds/gateway-api/listener-set.ts";
import { gatewayApiGroup } from "#kube/kinds/gateway-api/references.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { KubeObjectDetailsLink } from "#resources/details/page/links.tsx";
import { toConditions, toLines, toLink } from "#resources/details/page/values.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { GatewaysOfClass, RoutesOfGateway } from "./attached.tsx";
import { GatewayListenerDetails } from "./listeners.tsx";
import { toGateway, toReferenceLink } from "./reference-link.tsx";

/** The listener sets of a gateway, from all namespaces, since each may bring its own. */
export const listenerSetsOfGateway = declareIndex({
  id: "listener-sets-of-gateway",
  names: ["gatewayName", "gatewayNamespace"],
  stores: [listenerSetsKindBunch.storeInjectionToken],
  // Asks each listener set whether its parent is this gateway, by name and namespace together, so
  // gateways of the same name in two namespaces don't share sets.
  find: ([listenerSets], { gatewayName, gatewayNamespace }) =>
    listenerSets.items.filter(
      tolerate((listenerSet) =>
        listenerSet.isParentOf({ name: gatewayName, namespace: gatewayNamespace }),
      ),
    ),
});

/**
 * Listener specs and statuses are separate lists joined by name, not by position. Where the
 * controller has reported nothing for a listener, its status is undefined and
 * GatewayListenerDetails copes with that. Without a source, as in a listener set's own details, no
 * Source row is shown.
 */
const Listeners = ({
  object,
  source,
  ...tab
}: DetailsProps<Gateway | ListenerSet> & { readonly source?: ReactNode }) =>
  object
    .getListeners()
    .map((listener) => (
      <GatewayListenerDetails
        key={listener.name}
        listener={listener}
        status={object.getListenerStatuses().find(({ name }) => name === listener.name)}
        namespace={object.getNs()}
        source={source}
        {...tab}
      />
    ));

/** The listeners of the gateway itself, and those that listener sets add to it. */
export const GatewayListenersDetailItem = observer(({ object, ...tab }: DetailsProps<Gateway>) => {
  // The index is injected for the tab and read with get() during render, inside the observer, so
  // that the section can follow changes to the listener sets.
  const getListenerSets = useInject(listenerSetsOfGateway.forInjectionToken, tab);
  const listenerSets = getListenerSets({
    gatewayName: object.getName(),
    gatewayNamespace: object.getNs() ?? "",
  }).get();

  // The message needs both sides to be empty: a gateway with no listeners of its own but one set
  // that has a listener still shows that listener, under the name of its set.
  return [object, ...listenerSets].every((owner) => owner.getListeners().length === 0) ? (
    <NoItemsDetailItem>No listeners</NoItemsDetailItem>
  ) : (
    <>
      <Listeners object={object} {...tab} />
      {listenerSets.map((listenerSet) => (
        <Listeners
          key={listenerSet.getId()}
          object={listenerSet}
          source={
            <>
              ListenerSet {listenerSet.getNs()}/
              <KubeObjectDetailsLink object={listenerSet} {...tab} />
            </>
          }
          {...tab}
        />
      ))}
    </>
  );
});

export const gatewayClassDetailsInjectable = getKindDetails(gatewayClassesKindBunch, {
  firstRows: [
    ["Controller", ({ object }) => object.getControllerName()],
    ["Description", ({ object }) => object.getDescription()],
    ["Conditions", ({ object }) => toConditions(object.getConditions())],
  ],
  rows: [
    [
      "Parameters",
      ({ object, ...tab }) => {
        // Passed on without a fallback namespace, since a gateway class is cluster-scoped and has
        // none to lend; the link has a namespace only if the reference names one.
        const reference = object.getParametersRef();

        return (
          reference && (
            <>
              {reference.kind} {toReferenceLink(reference, toGateway, undefined, tab)}
            </>
          )
        );
      },
    ],
  ],
  sections: [{ title: "Gateways", orderNumber: 10, Component: GatewaysOfClass }],
});

/**
 * The class link is given no namespace, because gateway classes belong to the whole cluster.
 * Sections carry order numbers 10 and 20, which leaves room between them.
 */
export const gatewayDetailsInjectable = getKindDetails(gatewaysKindBunch, {
  firstRows: [
    ["Addresses", ({ object }) => toLines(object.getAddressStrings())],
    [
      "Class",
      ({ object, ...tab }) =>
        toLink(`${gatewayApiGroup}/v1`, "GatewayClass", object.getGatewayClassName(), tab),
    ],
    ["Conditions", ({ object }) => toConditions(object.getConditions())],
  ],
  sections: [
    { title: "Listeners", orderNumber: 10, Component: GatewayListenersDetailItem },
    { title: "Routes", orderNumber: 20, Component: RoutesOfGateway },
  ],
});

export const listenerSetDetailsInjectable = getKindDetails(listenerSetsKindBunch, {
  firstRows: [
    [
      "Gateway",
      ({ object, ...tab }) => {
        const parent = object.getParentRef();

        // A parent that leaves out its namespace is looked up in that of the listener set, and one
        // that leaves out its kind is taken for a Gateway.
        return parent && toReferenceLink(parent, toGateway, object.getNs(), tab);
      },
    ],
    ["Conditions", ({ object }) => toConditions(object.getConditions())],
  ],
  sections: [{ title: "Listeners", orderNumber: 10, Component: Listeners }],
});
