/*
 * Registers the stylesheet that the rows of the navigator share, and depends on the features
 * behind what they are drawn with: cut text, elements and icons.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { cutTextFeature } from "#ui/components/texts/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { navigatorItemsStylesheet } from "./navigator-items.tsx";

export const navigatorItemsFeature = getFeature({
  id: "navigator-items",
  register: (di) => di.register(navigatorItemsStylesheet),
  dependencies: [cutTextFeature, elementComponentFeature, iconFeature],
});
