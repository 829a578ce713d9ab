/*
 * Registers what the main side of sharing needs: the search for the cluster that a link means, and
 * the menu from which a link is copied. The dependencies bring the contracts that both modules
 * inject, such as entities, kubeconfigs, messaging and the platform configuration.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { clusterKubeconfigFeature } from "#kube/kubeconfigs/feature.ts";
import * as findCluster from "./find-cluster.ts";
import * as shareMenu from "./share-menu.ts";

/** Makes links to views of clusters, and finds their clusters again. */
export const ostrelShareMainFeature = getFeature({
  id: "ostrel-share-main",
  // Passes the modules as namespaces, so an injectable has to be exported to be registered.
  register: (di) => registerInjectablesFromModules(di, [findCluster, shareMenu]),
  dependencies: [
    clusterCommonFeature,
    entityAggregatorMainFeature,
    clusterKubeconfigFeature,
    loggerFeature,
    messagingFeature,
    ostrelPlatformConfigFeature,
  ],
});
