import { getFeature } from "#core/container/features/feature.ts";
import { networkGroupId } from "#kube/clusters/entities/contracts.ts";
import { entitySourceKubernetesResourceFeature } from "#kube/clusters/entities/main/feature.ts";
import { getNavigatorGroupBunch } from "#resources/registering/main/navigator-group.ts";

const group = "/apis/gateway.networking.k8s.io";

/** Shows the Gateway API in the navigator, in the network of the clusters that have it. */
export const gatewayApiNavigatorSourceFeature = getFeature({
  id: "gateway-api-source",
  register: (di) =>
    di.register(
      getNavigatorGroupBunch({
        groupId: "gateway-api",
        name: "Gateway API",
        parentGroupId: networkGroupId,
        shownFor: ["gatewayclasses", "gateways", "httproutes"].map((name) => `${group}/${name}`),
        pages: {
          "backend-tls-policies": `${group}/backendtlspolicies`,
          "gateway-classes": `${group}/gatewayclasses`,
          gateways: `${group}/gateways`,
          "grpc-routes": `${group}/grpcroutes`,
          "http-routes": `${group}/httproutes`,
          "listener-sets": `${group}/listenersets`,
          "reference-grants": `${group}/referencegrants`,
          "tcp-routes": `${group}/tcproutes`,
          "tls-routes": `${group}/tlsroutes`,
          "udp-routes": `${group}/udproutes`,
        },
      }),
    ),
  dependencies: [entitySourceKubernetesResourceFeature],
});
