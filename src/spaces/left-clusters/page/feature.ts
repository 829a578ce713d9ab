/*
 * Gathers what a page does when shared clusters or the signed-in user go away. Both modules are
 * handed over whole for registration, and the dependencies name the features they draw on. The
 * part in forget-user waits for a known user id to change, then clears the navigation history and
 * closes notifications.
 */
import { ostrelIdFeature } from "#account/tokens/feature.ts";
import { openClusterTabsFeature } from "#catalog/clusters/open-tabs/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { windowMessagingRendererFeature } from "#shell/window-messaging/page/feature.ts";
import { knownSharedClustersFeature } from "../feature.ts";
import * as closeTabs from "./close-tabs.ts";
import * as forgetUser from "./forget-user.ts";

/** Closes what windows show of shared clusters that the user has lost. */
export const leftClustersFeatureForPage = getFeature({
  id: "left-clusters-page",
  register: (di) => registerInjectablesFromModules(di, [closeTabs, forgetUser]),
  dependencies: [
    openClusterTabsFeature,
    knownSharedClustersFeature,
    kubernetesResourcesFeature,
    ostrelIdFeature,
    windowMessagingRendererFeature,
  ],
});
