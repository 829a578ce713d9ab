import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as deletion from "./deletion.ts";
import * as descendants from "./descendants.ts";
import { loadingEntityDeclarationInjectable } from "./loading.ts";

/** The part of the catalog that main and windows share. */
export const entityAggregatorFeature = getFeature({
  id: "entity-aggregator",
  register: (di) => registerInjectablesFromModules(di, [deletion, descendants]),
  dependencies: [messagingFeature],
});

/** The placeholder for children that are still being found. */
export const loadingEntityFeature = getFeature({
  id: "loading-entity",
  register: (di) => di.register(loadingEntityDeclarationInjectable),
  dependencies: [entityAggregatorFeature],
});
