/*
 * Makes the cluster overview a navigation target by tying its target kind to the path and title of
 * its page.
 */
import { clusterOverviewNavigationTargetKind } from "#catalog/clusters/contracts.ts";
import { clusterOverviewPath } from "#kube/clusters/entities/contracts.ts";
import { getClusterPageNavigationBunch } from "../contracts.ts";

export const clusterOverviewNavigation = getClusterPageNavigationBunch({
  kind: clusterOverviewNavigationTargetKind,
  resource: clusterOverviewPath,
  title: "Cluster Overview",
});
