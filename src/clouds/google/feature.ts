import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as declarations from "./declarations.ts";
import * as projectsState from "./projects-state.ts";

/** The declarations about the clusters of Google Cloud that main and windows share. */
export const gkeEntityFeature = getFeature({
  id: "gke-entity-feature",
  register: (di) => registerInjectablesFromModules(di, [declarations, projectsState]),
  dependencies: [persistedStateFeature],
});
