/*
 * Registers the entity declarations and the sort handler of spaces, together with the features for
 * computed channels and entity aggregation that they are used with.
 */
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { entityAggregatorFeature } from "#kube/entities/feature.ts";
import * as declarations from "./declarations.ts";

/** The declarations that the catalog needs for spaces. */
export const ostrelSpacesFeature = getFeature({
  id: "ostrel-spaces",
  register: (di) => registerInjectablesFromModules(di, [declarations]),
  dependencies: [computedChannelFeature, entityAggregatorFeature],
});
