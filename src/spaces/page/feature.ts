import { getFeature } from "#core/container/features/feature.ts";
import { ostrelSpacesFeature } from "#spaces/catalog/feature.ts";

/** Clusters that are shared with a team, in every window. */
export const spacesFeatureForPage = getFeature({
  id: "spaces-for-page",
  register: () => {},
  dependencies: [ostrelSpacesFeature],
});
