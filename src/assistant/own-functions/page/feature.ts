/*
 * Gathers the injectables of the sibling modules into one feature, so that a container which loads
 * it gets them along with the features they draw on. The modules inject tokens of the navigator,
 * clusters, resource lists, main view and preferences, and the dependencies come from those same
 * areas. Nothing but registration happens here.
 */
import { askAiFunctionsFeature } from "#assistant/ask-ai-functions/page/feature.ts";
import { aiKubeResourceLinksFeature } from "#assistant/links/page/feature.ts";
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { kubeResourceNavigationFeature } from "#resources/tabs/navigation/page/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { mainViewFeature, mainViewSplitScreenFeature } from "#workspace/main-view/page/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as navigator from "./navigator.ts";
import * as notifications from "./notifications.ts";
import * as preferences from "./preferences.ts";
import * as resources from "./resources.ts";
import * as tabs from "./tabs.ts";

/** The functions of the application itself that AI tools may call. */
export const askAiOstrelFunctionsFeature = getFeature({
  id: "ask-ai-ostrel-functions",
  // Takes whole module namespaces, so what stays unexported in them, such as a helper, is out of
  // reach here. A new module of functions has to be added to this array.
  register: (di) =>
    registerInjectablesFromModules(di, [navigator, notifications, preferences, resources, tabs]),
  dependencies: [
    aiKubeResourceLinksFeature,
    askAiFunctionsFeature,
    clusterCommonFeature,
    clusterStateFeature,
    kubeResourceNavigationFeature,
    kubernetesResourcesFeature,
    mainViewFeature,
    mainViewSplitScreenFeature,
    navigatorFeature,
    preferencesFeature,
  ],
});
