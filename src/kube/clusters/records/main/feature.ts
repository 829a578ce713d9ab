import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { entitySourceAutoDiscoveredFeature } from "#kube/clusters/entities/main/feature.ts";
import { clusterSourceFeature } from "../feature.ts";
import * as sourceEntities from "./source-entities.ts";

/** Puts the clusters into the catalog that features of the application window have found. */
export const clusterSourceFeatureForMain = getFeature({
  id: "cluster-source-feature-for-main",
  register: (di) => registerInjectablesFromModules(di, [sourceEntities]),
  dependencies: [clusterSourceFeature, computedChannelFeature, entitySourceAutoDiscoveredFeature],
});
