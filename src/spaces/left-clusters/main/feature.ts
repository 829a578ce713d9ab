import { ostrelIdMainFeature } from "#account/tokens/main/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterManagerMainFeature } from "#kube/connection/main/feature.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { knownSharedClustersFeature } from "../feature.ts";
import * as followClusters from "./follow-clusters.ts";

/** Ends what the user has of shared clusters that he has lost. */
export const leftClustersFeatureForMain = getFeature({
  id: "left-clusters-main",
  register: (di) => registerInjectablesFromModules(di, [followClusters]),
  dependencies: [
    clusterManagerMainFeature,
    entityAggregatorMainFeature,
    fsFeature,
    knownSharedClustersFeature,
    ostrelIdMainFeature,
  ],
});
