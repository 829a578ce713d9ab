/*
 * Bundles the modules of this folder into two features that can be registered with a container.
 * The first has the tabs and what surrounds them, such as connecting, marking in the navigator and
 * clicks; the second adds the entries of the command palette on top. The dependency runs one way,
 * from the palette feature to the tabs, so the tabs can be used without a palette.
 */
import { clusterViewsFeature } from "#catalog/clusters/page/feature.ts";
import { commandPaletteFeature } from "#catalog/command-palette/page/feature.ts";
import { entityActionsFeature } from "#catalog/entities/page/feature.ts";
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterAppearanceStateFeature } from "#kube/clusters/appearance/feature.ts";
import { clusterAppearanceFeature } from "#kube/clusters/appearance/page/feature.ts";
import {
  clusterManagerRendererFeature,
  clusterStateFeature,
} from "#kube/clusters/connecting/page/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { clusterSourceFeature } from "#kube/clusters/records/feature.ts";
import { kubeUtilitiesFeature } from "#kube/discovery/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { spinnerFeature } from "#ui/components/indicators/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import { navigationFeature } from "#workspace/navigation/page/feature.ts";
import * as clusterGate from "./cluster-gate.tsx";
import * as clusterTabChange from "./cluster-tab-change.ts";
import * as connectRestored from "./connect-restored.ts";
import * as markPage from "./mark-page.ts";
import * as overviewNavigation from "./overview-navigation.ts";
import * as pageClicks from "./page-clicks.ts";
import * as pageForDock from "./page-for-dock.ts";
import * as paletteEntries from "./palette-entries.ts";
import * as selectedTab from "./selected-tab.ts";
import * as showTab from "./show-tab.ts";
import * as tab from "./tab.tsx";
import * as tabContent from "./tab-content.tsx";
import * as tabData from "./tab-data.ts";
import * as tabForHistory from "./tab-for-history.ts";

/** Tabs that show the pages of clusters. */
export const kubernetesResourcesFeature = getFeature({
  id: "kubernetes-resources",
  // Modules are passed as namespace objects, which carry only what a file exports, so an
  // injectable that isn't exported can't be found through them. A new file needs both its import
  // above and an entry in this list. `paletteEntries` is imported above too but left out here on
  // purpose of the split: adding it would tie this feature to the palette, which is not among its
  // dependencies.
  register: (di) =>
    registerInjectablesFromModules(di, [
      clusterGate,
      clusterTabChange,
      connectRestored,
      markPage,
      overviewNavigation,
      pageClicks,
      pageForDock,
      selectedTab,
      showTab,
      tab,
      tabContent,
      tabData,
      tabForHistory,
    ]),
  dependencies: [
    clusterViewsFeature,
    clusterAppearanceFeature,
    navigationFeature,
    clusterStateFeature,
    clusterManagerRendererFeature,
    navigatorFeature,
    clusterAppearanceStateFeature,
    clusterSourceFeature,
    clusterCommonFeature,
    entityActionsFeature,
    errorBoundaryFeature,
    mainViewFeature,
    persistedStateFeature,
    spinnerFeature,
  ],
});

/** Leads from the command palette to the pages of the cluster in front. */
export const clusterPagesInPaletteFeature = getFeature({
  id: "cluster-pages-in-command-palette",
  // Registers its single module here and not above, since this feature is the one that names
  // `commandPaletteFeature` as a dependency.
  register: (di) => registerInjectablesFromModules(di, [paletteEntries]),
  dependencies: [commandPaletteFeature, kubernetesResourcesFeature, kubeUtilitiesFeature],
});
