/*
 * Registers the stylesheet of the select as a feature, and names the features for elements, icons
 * and inputs that it depends on.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { selectStylesheet } from "./stylesheet.ts";

export const selectFeature = getFeature({
  id: "select",
  register: (di) => di.register(selectStylesheet),
  dependencies: [elementComponentFeature, iconFeature, inputFeature],
});
