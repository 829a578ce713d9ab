import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { entityAggregatorFeature, loadingEntityFeature } from "../feature.ts";
import * as reading from "./reading.ts";

/** Lets a window read the catalog, which main makes. */
export const entityAggregatorRendererFeature = getFeature({
  id: "entity-aggregator-renderer",
  register: (di) => registerInjectablesFromModules(di, [reading]),
  dependencies: [entityAggregatorFeature, loadingEntityFeature, computedChannelFeature],
});
