import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { internalProxyFeature } from "../feature.ts";
import * as fetchFromCluster from "./fetch-from-cluster.ts";
import * as host from "./host.ts";

/** Lets a window reach clusters through the proxy in main. */
export const internalProxyRendererFeature = getFeature({
  id: "internal-proxy-renderer",
  register: (di) => registerInjectablesFromModules(di, [fetchFromCluster, host]),
  dependencies: [internalProxyFeature],
});
