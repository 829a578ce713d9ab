/*
 * Registers both directions of sharing on the page: opening a link that comes in through the
 * router, and making one from the menu of a tab. The dependencies bring what these modules inject,
 * such as the navigator, the dialogs and the tabs. The timers serve the pauses in the search for a
 * cluster of a space.
 */
import { addKubeconfigsFeature } from "#catalog/clusters/adding/page/feature.ts";
import { openClusterTabsFeature } from "#catalog/clusters/open-tabs/page/feature.ts";
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { urlRouterRendererFeature } from "#shell/url-router/page/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import * as openLink from "./open-link.ts";
import * as shareTab from "./share-tab.tsx";

/** Shares views of clusters as links, and opens such links. */
export const shareLinksFeature = getFeature({
  id: "share-links",
  register: (di) => registerInjectablesFromModules(di, [openLink, shareTab]),
  dependencies: [
    addKubeconfigsFeature,
    openClusterTabsFeature,
    confirmDialogFeature,
    kubernetesResourcesFeature,
    messagingFeature,
    navigatorFeature,
    timersFeature,
    urlRouterRendererFeature,
  ],
});
