/*
 * Bundles the page side of the catalog into one feature, so that whoever depends on it gets the
 * tree, the cluster pages, menus, dialogs, command palette and usage reports together. It has no
 * behaviour of its own: everything comes in through the dependencies. A new part of the catalog
 * for the page has to be added to that list to come along with this feature.
 */
import { clusterNavigatorNodeFeature } from "#catalog/cluster-nodes/page/feature.ts";
import { kubernetesResourceRendererFeature } from "#catalog/cluster-pages/page/feature.ts";
import { clusterStatusBarFeature } from "#catalog/cluster-status-bar/page/feature.ts";
import { addKubeconfigsFeature } from "#catalog/clusters/adding/page/feature.ts";
import { deleteClusterDialogFeature } from "#catalog/clusters/deleting/page/feature.ts";
import { clusterMenusFeature } from "#catalog/clusters/menus/page/feature.ts";
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { commandPaletteFeature } from "#catalog/command-palette/page/feature.ts";
import { initialNavigatorExpansionFeature } from "#catalog/initial-expansion/page/feature.ts";
import { localClustersNavigatorNodeFeature } from "#catalog/local-clusters/page/feature.ts";
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { telemetryUseCasesFeature } from "#catalog/usage-reports/page/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** Clusters and folders in one tree, in every window. */
export const catalogFeatureForPage = getFeature({
  id: "catalog-for-page",
  // Empty on purpose, as there is nothing to register here beyond what the dependencies register
  // themselves.
  register: () => {},
  dependencies: [
    addKubeconfigsFeature,
    clusterMenusFeature,
    clusterNavigatorNodeFeature,
    clusterSettingsFeature,
    clusterStatusBarFeature,
    commandPaletteFeature,
    deleteClusterDialogFeature,
    initialNavigatorExpansionFeature,
    kubernetesResourceRendererFeature,
    localClustersNavigatorNodeFeature,
    navigatorFeature,
    telemetryUseCasesFeature,
  ],
});
