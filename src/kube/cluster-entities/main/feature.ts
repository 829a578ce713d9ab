import { getFeature } from "#core/container/features/feature.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { autoDiscoveredFeature } from "../feature.ts";
import { autoDiscoveredEntitySourceInjectable } from "./auto-discovered.ts";

/** Puts the folder of all sources of clusters into the catalog. */
export const entitySourceAutoDiscoveredFeature = getFeature({
  id: "entity-source-auto-discovered",
  register: (di) => di.register(autoDiscoveredEntitySourceInjectable),
  dependencies: [entityAggregatorMainFeature, autoDiscoveredFeature],
});
