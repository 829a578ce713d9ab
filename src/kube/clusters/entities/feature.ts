/*
 * Registers the declarations of the folder, of clusters and of their pages and groups, in three
 * separate features, so that one can be taken without the others. They depend on the aggregator
 * feature, which has to know how to take declarations in. Nothing here produces an entity: the
 * sources that do are registered by features of their own, which depend on these.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { entityAggregatorFeature } from "#kube/entities/feature.ts";
import {
  autoDiscoveredEntityDeclarationInjectable,
  clusterContextEntityDeclarationInjectable,
  clusterGroupEntityDeclarationInjectable,
  customResourceGroupEntityDeclarationInjectable,
  customResourcePageEntityDeclarationInjectable,
  resourcePageEntityDeclarationInjectable,
} from "./declarations.ts";

/** The folder that all sources of clusters list under. */
export const autoDiscoveredFeature = getFeature({
  id: "auto-discovered",
  register: (di) => di.register(autoDiscoveredEntityDeclarationInjectable),
  dependencies: [entityAggregatorFeature],
});

/** Clusters as entities. */
export const kubernetesClusterContextFeature = getFeature({
  id: "kubernetes-cluster-context",
  register: (di) => di.register(clusterContextEntityDeclarationInjectable),
  dependencies: [entityAggregatorFeature],
});

/** The pages of clusters, and their groups, as entities. */
export const kubernetesResourceFeature = getFeature({
  id: "kubernetes-resource",
  // The four go in together, so that a page can't be declared without the kind of group that it
  // may lie in.
  register: (di) =>
    di.register(
      clusterGroupEntityDeclarationInjectable,
      customResourceGroupEntityDeclarationInjectable,
      resourcePageEntityDeclarationInjectable,
      customResourcePageEntityDeclarationInjectable,
    ),
  dependencies: [entityAggregatorFeature],
});
