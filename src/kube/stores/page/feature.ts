import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import * as reestablishWatches from "./reestablish-watches.ts";

/** Lets watches begin anew once the network is back, or the machine awake. */
export const reestablishWatchesRendererFeature = getFeature({
  id: "reestablish-watches-renderer",
  register: (di) => registerInjectablesFromModules(di, [reestablishWatches]),
  dependencies: [clusterCommonFeature],
});
