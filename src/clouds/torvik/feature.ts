import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as clustersState from "./clusters-state.ts";
import * as declarations from "./declarations.ts";

/** What main and windows share of the clusters of Torvik. */
export const torvikFeature = getFeature({
  id: "torvik-feature",
  register: (di) => registerInjectablesFromModules(di, [clustersState, declarations]),
  dependencies: [persistedStateFeature],
});
