/*
 * Registers the stylesheet that draws icons, and names the feature of the elements as its
 * dependency.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { iconStylesheet } from "./icon.tsx";

export const iconFeature = getFeature({
  id: "icon",
  register: (di) => di.register(iconStylesheet),
  dependencies: [elementComponentFeature],
});
