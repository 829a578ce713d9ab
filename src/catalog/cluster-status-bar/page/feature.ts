/*
 * Registers the status bar item for the active cluster and pulls in the features it builds on: the
 * clusters' common data, their views, the command palette with its cluster picker, and the status
 * bar itself.
 */
import { clusterViewsFeature } from "#catalog/clusters/page/feature.ts";
import { commandPaletteFeature } from "#catalog/command-palette/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { statusBarFeature } from "#workspace/status-bar/page/feature.ts";
import * as clusterName from "./cluster-name.tsx";

/** Names the cluster of the tab in front in the status bar. */
export const clusterStatusBarFeature = getFeature({
  id: "cluster-status-bar-feature",
  register: (di) => registerInjectablesFromModules(di, [clusterName]),
  dependencies: [
    clusterCommonFeature,
    clusterViewsFeature,
    commandPaletteFeature,
    statusBarFeature,
  ],
});
