/*
 * Registers two modules that don't use each other: one connects a cluster that a link leads to,
 * the other finds, guards and closes the tabs of a cluster. Both ask the user through the confirm
 * dialog.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterAppearanceFeature } from "#kube/clusters/appearance/page/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { windowMessagingRendererFeature } from "#shell/window-messaging/page/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import { dockViewFeature } from "#workspace/dock/page/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import { tabsInWindowsFeature } from "#workspace/tabs-in-windows/page/feature.ts";
import * as connectForLink from "./connect-for-link.ts";
import * as tabsOfCluster from "./tabs-of-cluster.ts";

/** What is open of a cluster, and how a link gets there. */
export const openClusterTabsFeature = getFeature({
  id: "open-cluster-tabs",
  // The listener for requests from other windows is among the exports of `tabsOfCluster`, so
  // without this registration a window couldn't answer for its unsaved texts.
  register: (di) => registerInjectablesFromModules(di, [connectForLink, tabsOfCluster]),
  dependencies: [
    clusterAppearanceFeature,
    clusterStateFeature,
    confirmDialogFeature,
    dockViewFeature,
    mainViewFeature,
    tabsInWindowsFeature,
    windowMessagingRendererFeature,
  ],
});
