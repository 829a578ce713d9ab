/*
 * Registers what opens pages of clusters in windows as a single feature. The container gets all
 * injectables of the one module imported here, and the dependencies name the features for
 * clusters, navigation and windows that belong with it.
 */
import { clusterViewsFeature } from "#catalog/clusters/page/feature.ts";
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { navigationFeature } from "#workspace/navigation/page/feature.ts";
import { tabsInWindowsFeature } from "#workspace/tabs-in-windows/page/feature.ts";
import * as pageWindows from "./page-windows.tsx";

/** Opens the pages of clusters in windows of their own, from the navigator. */
export const openingTabsInWindowsFeature = getFeature({
  id: "opening-tabs-in-windows",
  // An injectable exported from that module is registered without being listed here.
  register: (di) => registerInjectablesFromModules(di, [pageWindows]),
  dependencies: [
    clusterStateFeature,
    clusterViewsFeature,
    kubernetesResourcesFeature,
    navigationFeature,
    navigatorFeature,
    tabsInWindowsFeature,
  ],
});
