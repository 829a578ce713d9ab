/*
 * Registers the states of expandable sections, along with the persisted state that they are handed
 * to.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as expandableStates from "./expandable-states.ts";

export const expandableFeature = getFeature({
  id: "expandable",
  register: (di) => registerInjectablesFromModules(di, [expandableStates]),
  dependencies: [persistedStateFeature],
});
