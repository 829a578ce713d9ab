import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as clustersState from "./clusters-state.ts";
import * as declarations from "./declarations.ts";

/** The declarations about the clusters of Torvik that main and windows share. */
export const torvikFeature = getFeature({
  id: "torvik-feature",
  register: (di) => registerInjectablesFromModules(di, [clustersState, declarations]),
  dependencies: [persistedStateFeature],
});
