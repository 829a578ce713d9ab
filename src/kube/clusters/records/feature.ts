/*
 * Bundles the declaration of the source folders with the cluster records, as the common part on
 * which the features for main and for the window both depend.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubernetesClusterContextFeature } from "#kube/clusters/entities/feature.ts";
import { entityAggregatorFeature, loadingEntityFeature } from "#kube/entities/feature.ts";
import * as declaration from "./declaration.ts";
import * as records from "./records.ts";

/** The clusters of the catalog. */
export const clusterSourceFeature = getFeature({
  id: "cluster-source-feature",
  register: (di) => registerInjectablesFromModules(di, [records, declaration]),
  dependencies: [entityAggregatorFeature, kubernetesClusterContextFeature, loadingEntityFeature],
});
