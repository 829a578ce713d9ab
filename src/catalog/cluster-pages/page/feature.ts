/*
 * Bundles the icons, item kinds, names and ordering of cluster pages into one feature.
 */
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubernetesResourceFeature } from "#kube/clusters/entities/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import * as icons from "./icons.tsx";
import * as kinds from "./kinds.ts";
import * as names from "./names.ts";
import * as ordering from "./ordering.ts";

/** The pages of clusters and their groups in the navigator. */
export const kubernetesResourceRendererFeature = getFeature({
  id: "kubernetes-resource-renderer-feature",
  // Only what a module exports can be reached through its namespace object, so an injectable left
  // unexported in one of these four is not registered here.
  register: (di) => registerInjectablesFromModules(di, [icons, kinds, names, ordering]),
  dependencies: [clusterCommonFeature, kubernetesResourceFeature, navigatorFeature],
});
