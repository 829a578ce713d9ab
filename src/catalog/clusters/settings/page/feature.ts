/*
 * Bundles the settings tab, its navigation target, its sections and the blocks within them into
 * one feature. The modules are imported as namespaces and handed over as a list, from which their
 * injectables are registered. The features under dependencies supply what these modules build on,
 * such as the main view that hosts the tab and the buttons and selects that the blocks draw.
 */
import { clusterViewsFeature } from "#catalog/clusters/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronRendererFeature } from "#core/desktop-operations/page/feature.ts";
import { clusterAppearanceFeature } from "#kube/clusters/appearance/page/feature.ts";
import { clusterSourceFeature } from "#kube/clusters/records/feature.ts";
import { buttonFeature } from "#ui/components/buttons/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import { navigationFeature } from "#workspace/navigation/page/feature.ts";
import * as accessibleNamespaces from "./accessible-namespaces.tsx";
import * as forbiddenNamespaces from "./forbidden-namespaces.tsx";
import * as general from "./general.tsx";
import * as hiddenMetrics from "./hidden-metrics.tsx";
import * as icon from "./icon.tsx";
import * as metricsSources from "./metrics-sources.tsx";
import * as navigation from "./navigation.ts";
import * as prometheus from "./prometheus.ts";
import * as sections from "./sections.ts";
import * as settingsTab from "./settings-tab.tsx";
import * as texts from "./texts.tsx";
import * as workingDirectory from "./working-directory.tsx";

/** The settings of each cluster, in a tab of their own. */
export const clusterSettingsFeature = getFeature({
  id: "cluster-settings",
  // A module namespace holds only what the module exports. An injectable therefore has to be
  // exported, and its module has to stand in this list, before the tab can find it. Components
  // such as Sections or Blocks stay private, as the exported injectables refer to them.
  register: (di) =>
    registerInjectablesFromModules(di, [
      accessibleNamespaces,
      forbiddenNamespaces,
      general,
      hiddenMetrics,
      icon,
      metricsSources,
      navigation,
      prometheus,
      sections,
      settingsTab,
      texts,
      workingDirectory,
    ]),
  dependencies: [
    navigationFeature,
    buttonFeature,
    clusterAppearanceFeature,
    clusterSourceFeature,
    clusterViewsFeature,
    electronRendererFeature,
    elementComponentFeature,
    iconFeature,
    mainViewFeature,
    selectFeature,
  ],
});
