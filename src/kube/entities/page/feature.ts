import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";
import { entityAggregatorFeature, loadingEntityFeature } from "../feature.ts";
import * as firstVisit from "./first-visit.ts";
import * as reading from "./reading.ts";

/** Lets a window read the catalog, which main makes. */
export const entityAggregatorRendererFeature = getFeature({
  id: "entity-aggregator-renderer",
  register: (di) => registerInjectablesFromModules(di, [reading]),
  dependencies: [entityAggregatorFeature, loadingEntityFeature, computedChannelFeature],
});

/** Asks each folder of clusters once for what is in it. */
export const firstVisitToEntitiesFeature = getFeature({
  id: "first-visit-to-entities",
  register: (di) => registerInjectablesFromModules(di, [firstVisit]),
  dependencies: [entityAggregatorRendererFeature, migrationsFeature],
});
