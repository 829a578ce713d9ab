/*
 * Joins the sources of entities with the declarations of the kinds that they produce, for the
 * aggregator of the main process. One feature brings the folder, the other everything below a
 * cluster. The latter also needs the declaration of clusters themselves, as its pages hang under
 * entities of that kind.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import {
  autoDiscoveredFeature,
  kubernetesClusterContextFeature,
  kubernetesResourceFeature,
} from "../feature.ts";
import { autoDiscoveredEntitySourceInjectable } from "./auto-discovered.ts";
import * as childrenOfGroups from "./children-of-groups.ts";
import * as customResources from "./custom-resources.ts";
import * as standardPages from "./standard-pages.ts";

/** Puts the folder of all sources of clusters into the catalog. */
export const entitySourceAutoDiscoveredFeature = getFeature({
  id: "entity-source-auto-discovered",
  register: (di) => di.register(autoDiscoveredEntitySourceInjectable),
  dependencies: [entityAggregatorMainFeature, autoDiscoveredFeature],
});

/** Puts pages into every cluster. */
export const entitySourceKubernetesResourceFeature = getFeature({
  id: "entity-source-kubernetes-resource",
  // Whole modules are handed over, also with exports that are no injectables, such as
  // watchChildrenOfGroup. A new source in one of these modules needs to be exported to get here.
  register: (di) =>
    registerInjectablesFromModules(di, [standardPages, childrenOfGroups, customResources]),
  dependencies: [
    entityAggregatorMainFeature,
    kubernetesClusterContextFeature,
    kubernetesResourceFeature,
  ],
});
