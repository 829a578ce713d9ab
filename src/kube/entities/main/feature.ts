/*
 * Joins the modules of main's side of the catalog into one feature: the tree, what reads it, and
 * what keeps its sources followed. The features it depends on bring the contracts, channels and
 * persisted state these modules inject.
 */
import { computedChannelFeatureForMain } from "#core/computed-channels/main/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { entityAggregatorFeature, loadingEntityFeature } from "../feature.ts";
import * as answers from "./answers.ts";
import * as entityTree from "./entity-tree.ts";
import * as followSources from "./follow-sources.ts";
import * as latestChildren from "./latest-children.ts";
import * as reading from "./reading.ts";
import * as watchedParents from "./watched-parents.ts";

/** Makes the catalog of what features contribute, for main itself and for every window. */
export const entityAggregatorMainFeature = getFeature({
  id: "entity-aggregator-main",
  // Modules are handed over whole, so a new module has to be listed here before its injectables
  // can be found.
  register: (di) =>
    registerInjectablesFromModules(di, [
      entityTree,
      reading,
      answers,
      followSources,
      latestChildren,
      watchedParents,
    ]),
  dependencies: [
    entityAggregatorFeature,
    loadingEntityFeature,
    computedChannelFeatureForMain,
    persistedStateFeature,
  ],
});
