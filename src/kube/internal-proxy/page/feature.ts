/*
 * Registers the injectables of the address and cluster-fetching modules, and depends on the shared
 * proxy feature and on messaging, over whose channels the address module requests the certificate.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { internalProxyFeature } from "../feature.ts";
import * as address from "./address.ts";
import * as fetchFromCluster from "./fetch-from-cluster.ts";

/** Lets a window reach clusters through the proxy in main. */
export const internalProxyRendererFeature = getFeature({
  id: "internal-proxy-renderer",
  register: (di) => registerInjectablesFromModules(di, [address, fetchFromCluster]),
  dependencies: [internalProxyFeature, messagingFeature],
});
