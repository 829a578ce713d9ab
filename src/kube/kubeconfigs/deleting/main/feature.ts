/*
 * Bundles main's handlers for deleting clusters into one feature. It registers what the
 * neighbouring module exports, and depends on the features for paths, files, messages and basic
 * utilities that the handlers draw on.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import * as deleteClusters from "./delete-clusters.ts";

/** Deletes clusters whose contexts are no longer in their kubeconfigs. */
export const deletingClusterMainFeature = getFeature({
  id: "deleting-cluster-main",
  register: (di) => registerInjectablesFromModules(di, [deleteClusters]),
  dependencies: [appPathsFeature, fsFeature, messagingFeature, utilityFeature],
});
