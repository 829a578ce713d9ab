import { getFeature } from "#core/container/features/feature.ts";
import {
  entitySourceAutoDiscoveredFeature,
  entitySourceKubernetesResourceFeature,
} from "#kube/cluster-entities/main/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";

/** Clusters and all that speaks with them, in the main process. */
export const kubeFeatureForMain = getFeature({
  id: "kube-for-main",
  register: () => {},
  dependencies: [
    clusterCommonFeature,
    entityAggregatorMainFeature,
    entitySourceAutoDiscoveredFeature,
    entitySourceKubernetesResourceFeature,
  ],
});
