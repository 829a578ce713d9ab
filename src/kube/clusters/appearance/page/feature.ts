/*
 * Joins the per-cluster objects and lookups of the shown clusters with the search for a dominant
 * colour. That one is registered by itself here because it needs the image and canvas of a page.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import * as shownClusters from "../shown-clusters.ts";
import { findDominantColourInjectable } from "./dominant-colour.ts";

/** Lets the features of windows show clusters as the user knows them. */
export const clusterAppearanceFeature = getFeature({
  id: "cluster-appearance",
  register: (di) => {
    di.register(findDominantColourInjectable);
    registerInjectablesFromModules(di, [shownClusters]);
  },
  dependencies: [clusterCommonFeature, userPreferencesFeature],
});
