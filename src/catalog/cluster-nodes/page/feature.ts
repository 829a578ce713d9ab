/*
 * Bundles the cluster row, the item kinds and the renaming into one feature, and names the
 * features that these build on.
 */
import { clusterHotbarFeature } from "#catalog/clusters/hotbar/page/feature.ts";
import { clusterViewsFeature } from "#catalog/clusters/page/feature.ts";
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as clusterRow from "./cluster-row.tsx";
import * as kinds from "./kinds.ts";
import * as renaming from "./renaming.tsx";

/** Clusters in the navigator. */
export const clusterNavigatorNodeFeature = getFeature({
  id: "cluster-navigator-node",
  // The modules are passed as whole namespaces, so an injectable in one of them has to be exported
  // to be registered.
  register: (di) => registerInjectablesFromModules(di, [clusterRow, kinds, renaming]),
  dependencies: [
    clusterStateFeature,
    clusterHotbarFeature,
    clusterViewsFeature,
    elementComponentFeature,
    navigatorFeature,
  ],
});
