import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as clustersInView from "./clusters-in-view.ts";
import * as connectedEvent from "./connected-event.ts";

/** Tells every process when a cluster has become connected, and which ones are in view. */
export const clusterManagerFeature = getFeature({
  id: "cluster-manager",
  register: (di) => registerInjectablesFromModules(di, [clustersInView, connectedEvent]),
  dependencies: [messagingFeature, persistedStateFeature],
});
