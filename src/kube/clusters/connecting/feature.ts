import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as connectedEvent from "./connected-event.ts";

/** Tells every process when a cluster has become connected. */
export const clusterManagerFeature = getFeature({
  id: "cluster-manager",
  register: (di) => registerInjectablesFromModules(di, [connectedEvent]),
  dependencies: [messagingFeature],
});
