/*
 * Registers the kinds of this folder in the container with a single call, once the feature is
 * used. The bunches are built when their modules load, so the callback has nothing to compute.
 * Stores, resource sources and the internal proxy are named as dependencies.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import { backendTlsPoliciesKindBunch } from "./backend-tls-policy.ts";
import { gatewaysKindBunch } from "./gateway.ts";
import { gatewayClassesKindBunch } from "./gateway-class.ts";
import { listenerSetsKindBunch } from "./listener-set.ts";
import { referenceGrantsKindBunch } from "./reference-grant.ts";
import {
  grpcRoutesKindBunch,
  httpRoutesKindBunch,
  tcpRoutesKindBunch,
  tlsRoutesKindBunch,
  udpRoutesKindBunch,
} from "./routes.ts";

/** The kinds of the Gateway API, which leads traffic into clusters that have it. */
export const gatewayApiKubeObjectsFeature = getFeature({
  id: "gateway-api-kube-objects",
  // A new kind has to be added to this list as well as imported; its own module exports the bunch
  // but doesn't register it.
  register: (di) =>
    di.register(
      backendTlsPoliciesKindBunch,
      gatewayClassesKindBunch,
      gatewaysKindBunch,
      grpcRoutesKindBunch,
      httpRoutesKindBunch,
      listenerSetsKindBunch,
      referenceGrantsKindBunch,
      tcpRoutesKindBunch,
      tlsRoutesKindBunch,
      udpRoutesKindBunch,
    ),
  dependencies: [kubeResourceFeature, internalProxyFeature, kubeObjectStoreFeature],
});
