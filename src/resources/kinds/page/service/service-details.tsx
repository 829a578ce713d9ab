/*
 * Lays out the details panel of a service: type and ports first, then its addresses and traffic
 * policies, then sections for endpoints and pods. Most rows read a value straight off the object.
 * Ports are the exception, as a contributed component may draw each one, and the two sections do
 * their own lookups in the cluster.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { formatServicePort, type Service, serviceKindBunch } from "#kube/kinds/service/service.ts";
import {
  type DetailsProps,
  serviceDetailsPortComponentInjectionToken,
} from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toBadges } from "#resources/details/page/values.tsx";
import { InParts } from "#ui/components/layout/in-parts.tsx";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { EndpointsOfService, PodsOfService } from "./behind-service.tsx";

/**
 * Draws one entry per port, with the contributed component if there is one and plain text if not.
 */
const Ports = observer(({ clusterId, object }: DetailsProps<Service>) => {
  // Looked up as an optional contribution and read reactively, so the ports redraw when one
  // appears or goes away.
  const Port = useInject(computedInjectMaybeInjectionToken)(
    serviceDetailsPortComponentInjectionToken,
  ).get();

  // The key joins number and protocol because a service may expose one number over both, as with
  // 53/TCP and 53/UDP. The error boundary wraps each port separately, so a contribution that
  // throws for one port leaves the others standing. In the plain form an unnamed port loses its
  // name and the colon together.
  return (
    <InParts items={object.getPorts()}>
      {(port) => (
        <div key={`${port.port}/${port.protocol}`}>
          {Port ? (
            <ContributionErrorBoundary
              surface="service-port"
              id={serviceDetailsPortComponentInjectionToken.id}
              Contribution={Port}
              contributionProps={{ clusterId, service: object, port }}
            />
          ) : (
            [port.name, formatServicePort(port)].filter(Boolean).join(": ")
          )}
        </div>
      )}
    </InParts>
  );
});

/**
 * The ports row yields false when there are no ports, so no component is mounted for it. For
 * target ports, a missing target falls back to the port itself, as Kubernetes does: port 80 with
 * target 8080 gives "80 ⇢ 8080", and without a target "80 ⇢ 80".
 */
export const serviceDetailsInjectable = getKindDetails(serviceKindBunch, {
  firstRows: [
    ["Type", ({ object }) => object.getType()],
    ["Ports", (props) => props.object.getPorts().length > 0 && <Ports {...props} />],
  ],
  rows: [
    [
      "Target Ports",
      ({ object }) =>
        object.getPorts().map(({ port, targetPort = port }) => `${port} ⇢ ${targetPort}`),
    ],
    ["Selector", ({ object }) => toBadges(object.getSelector())],
    [
      "Cluster IPs",
      ({ object }) => {
        // The plural list wins when it has entries, as it can hold both addresses of a dual-stack
        // service. The single address covers objects that lack the list.
        const ips = object.getClusterIps();

        return ips.length > 0 ? ips : object.getClusterIp();
      },
    ],
    ["External IPs", ({ object }) => object.getExternalIps()],
    ["External Name", ({ object }) => object.spec.externalName],
    ["IP Families", ({ object }) => object.getIpFamilies()],
    ["IP Family Policy", ({ object }) => object.getIpFamilyPolicy()],
    ["Session Affinity", ({ object }) => object.spec.sessionAffinity],
    ["Internal Traffic Policy", ({ object }) => object.spec.internalTrafficPolicy],
    ["External Traffic Policy", ({ object }) => object.spec.externalTrafficPolicy],
    ["Allowed Sources", ({ object }) => object.spec.loadBalancerSourceRanges],
    ["Health Check Port", ({ object }) => object.spec.healthCheckNodePort],
  ],
  sections: [
    { title: "Endpoints", orderNumber: 10, Component: EndpointsOfService },
    {
      title: "Pods",
      orderNumber: 20,
      // Without a selector there is nothing to match pods by, so the section is hidden. Its
      // component relies on this test.
      isVisible: (service) => service.getSelector().length > 0,
      Component: PodsOfService,
    },
  ],
});
