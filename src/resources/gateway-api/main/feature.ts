/*
 * Registers a navigator group for the Gateway API, nested in the network group. The kinds to list
 * and the API resources that the group is shown for are given separately, and both go to the
 * shared builder of navigator groups.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { networkGroupId } from "#kube/clusters/entities/contracts.ts";
import { entitySourceKubernetesResourceFeature } from "#kube/clusters/entities/main/feature.ts";
import { BackendTLSPolicy } from "#kube/kinds/gateway-api/backend-tls-policy.ts";
import { Gateway } from "#kube/kinds/gateway-api/gateway.ts";
import { GatewayClass } from "#kube/kinds/gateway-api/gateway-class.ts";
import { ListenerSet } from "#kube/kinds/gateway-api/listener-set.ts";
import { ReferenceGrant } from "#kube/kinds/gateway-api/reference-grant.ts";
import {
  GRPCRoute,
  HTTPRoute,
  TCPRoute,
  TLSRoute,
  UDPRoute,
} from "#kube/kinds/gateway-api/routes.ts";
import { getNavigatorGroupBunch } from "#resources/registering/main/navigator-group.ts";

/**
 * Holds no version. Joined with a resource it gives, for instance,
 * "/apis/gateway.networking.k8s.io/gateways".
 */
const group = "/apis/gateway.networking.k8s.io";

export const gatewayApiGroupId = "gateway-api";

/** Shows the Gateway API in the navigator, in the network of the clusters that have it. */
export const gatewayApiNavigatorSourceFeature = getFeature({
  id: "gateway-api-source",
  // Three of the ten kinds decide whether the group is shown. A kind added to the list below
  // doesn't change that unless its resource is named in shownFor too.
  register: (di) =>
    di.register(
      getNavigatorGroupBunch({
        groupId: gatewayApiGroupId,
        name: "Gateway API",
        parentGroupId: networkGroupId,
        shownFor: ["gatewayclasses", "gateways", "httproutes"].map((name) => `${group}/${name}`),
        kinds: [
          BackendTLSPolicy,
          GatewayClass,
          Gateway,
          GRPCRoute,
          HTTPRoute,
          ListenerSet,
          ReferenceGrant,
          TCPRoute,
          TLSRoute,
          UDPRoute,
        ],
      }),
    ),
  dependencies: [entitySourceKubernetesResourceFeature],
});
