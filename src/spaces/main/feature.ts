import { getFeature } from "#core/container/features/feature.ts";
import { ostrelSpacesMainFeature } from "#spaces/catalog/main/feature.ts";
import { leftClustersFeatureForMain } from "#spaces/left-clusters/main/feature.ts";
import { ostrelShareMainFeature } from "#spaces/share-links/main/feature.ts";

/** Clusters that are shared with a team, in the main process. */
export const spacesFeatureForMain = getFeature({
  id: "spaces-for-main",
  register: () => {},
  dependencies: [leftClustersFeatureForMain, ostrelShareMainFeature, ostrelSpacesMainFeature],
});
