/*
 * Registers the stylesheet of these tables, together with the features for the icons and virtual
 * lists that they draw with.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { virtualListsFeature } from "#ui/components/virtual-lists/feature.ts";
import { tableLegacyStylesheet } from "./stylesheet.ts";

export const tableLegacyFeature = getFeature({
  id: "table-legacy",
  register: (di) => di.register(tableLegacyStylesheet),
  dependencies: [iconFeature, virtualListsFeature],
});
