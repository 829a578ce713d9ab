/*
 * Joins the page features for spaces into one, so that a window needs to depend on a single
 * feature. It registers nothing of its own; everything comes in through the dependencies.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { leftClustersFeatureForPage } from "#spaces/left-clusters/page/feature.ts";
import { spacesNavigatorFeature } from "#spaces/navigator/page/feature.ts";
import { shareLinksFeature } from "#spaces/share-links/page/feature.ts";
import { clusterConnectStatusFeature } from "#spaces/status-bar/page/feature.ts";

/** Clusters that are shared with a team, in every window. */
export const spacesFeatureForPage = getFeature({
  id: "spaces-for-page",
  register: () => {},
  dependencies: [
    clusterConnectStatusFeature,
    leftClustersFeatureForPage,
    shareLinksFeature,
    spacesNavigatorFeature,
  ],
});
