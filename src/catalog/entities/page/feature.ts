/*
 * Bundles the injectables of five sibling modules into one feature, along with the logging and
 * entity rendering features it depends on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
import * as clicks from "./clicks.ts";
import * as creating from "./creating.ts";
import * as names from "./names.ts";
import * as ordering from "./ordering.ts";
import * as renaming from "./renaming.ts";

/** Finds what features have registered for the kind of an entity. */
export const entityActionsFeature = getFeature({
  id: "entity-actions",
  // The modules are passed whole, so a further module has to be imported and added to this array.
  register: (di) =>
    registerInjectablesFromModules(di, [clicks, renaming, creating, names, ordering]),
  dependencies: [loggerFeature, entityAggregatorRendererFeature],
});
