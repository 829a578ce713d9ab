/*
 * Bundles the state of clusters, the list of known ones, the watches and the requests with the
 * features that they build on. Main and windows take the same feature, so both hold the same set
 * of injectables, and messaging is among the dependencies to link the two.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { clusterAppearanceStateFeature } from "./appearance/feature.ts";
import { kubernetesClusterContextFeature } from "./entities/feature.ts";
import * as knownClusters from "./known-clusters.ts";
import { clusterPreferencesFeature } from "./preferences/feature.ts";
import * as requests from "./requests.ts";
import * as state from "./state.ts";
import * as watches from "./watches.ts";

/** The state of every cluster, which main and windows know. */
export const clusterCommonFeature = getFeature({
  id: "cluster-common",
  register: (di) => registerInjectablesFromModules(di, [state, knownClusters, watches, requests]),
  dependencies: [
    messagingFeature,
    kubernetesClusterContextFeature,
    clusterAppearanceStateFeature,
    clusterPreferencesFeature,
  ],
});
