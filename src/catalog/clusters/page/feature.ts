/*
 * Gathers the views and listeners for clusters that other features build on, among them the hotbar
 * and the menus, which name this feature as a dependency.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterAppearanceFeature } from "#kube/clusters/appearance/page/feature.ts";
import { selectingNamespacesFeature } from "#kube/namespaces/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import * as closedTabs from "./closed-tabs.ts";
import * as clusterIcon from "./cluster-icon.tsx";
import * as iconChoices from "./icon-choices.ts";
import * as logins from "./logins.tsx";
import * as names from "./names.ts";
import * as notifications from "./notifications.ts";
import * as replacedClusters from "./replaced-clusters.ts";

/** The parts of a cluster that all views show, such as its icon. */
export const clusterViewsFeature = getFeature({
  id: "cluster-views",
  // Not every module here is asked for by others. `closedTabs` only adds listeners for closed tabs
  // and destroyed docks, so leaving it out would raise no error, yet the selections of namespaces
  // would stay behind.
  register: (di) =>
    registerInjectablesFromModules(di, [
      closedTabs,
      clusterIcon,
      iconChoices,
      logins,
      names,
      notifications,
      replacedClusters,
    ]),
  dependencies: [
    clusterAppearanceFeature,
    elementComponentFeature,
    iconFeature,
    mainViewFeature,
    selectingNamespacesFeature,
  ],
});
