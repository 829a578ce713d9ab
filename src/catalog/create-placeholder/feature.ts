/*
 * Registers the declaration of the placeholder, and depends on the feature that aggregates
 * entities.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { entityAggregatorFeature } from "#kube/entities/feature.ts";
import { createPlaceholderEntityDeclarationInjectable } from "./declaration.ts";

export const createPlaceholderFeature = getFeature({
  id: "create-placeholder",
  register: (di) => di.register(createPlaceholderEntityDeclarationInjectable),
  dependencies: [entityAggregatorFeature],
});
