/*
 * Declares two features of the dock, each as a list of modules to register and of features it
 * depends on. The first covers the dock itself and depends on nothing from the main view. The
 * second builds on the first and adds the modules that go with the split screen of the main view.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import { resizingAnchorFeature } from "#ui/components/resizing-anchor/feature.ts";
import { keyboardMouseShortcutsFeature } from "#ui/components/shortcuts/feature.ts";
import { tabsFeature } from "#ui/components/tabs/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { mainViewSplitScreenFeature } from "#workspace/main-view/page/feature.ts";
import { tabKindsFeature } from "#workspace/tabs/declaring/feature.ts";
import * as activeDock from "./active-dock.ts";
import * as bringToFront from "./bring-to-front.ts";
import * as dock from "./dock.tsx";
import * as dockOfCluster from "./dock-of-cluster.tsx";
import * as docks from "./docks.ts";
import * as drafts from "./drafts.ts";
import * as menu from "./menu.tsx";
import * as presentation from "./presentation.tsx";
import * as releasedTabs from "./released-tabs.tsx";
import * as shortcuts from "./shortcuts.ts";
import * as size from "./size.ts";
import * as tabHost from "./tab-host.ts";
import * as tabsById from "./tabs-by-id.ts";
import * as unsavedSecrets from "./unsaved-secrets.ts";

export const dockViewFeature = getFeature({
  id: "dock-view",
  // Modules are handed over whole, as namespaces, so a new file beside this one takes part only
  // once it is imported above and listed here or in the feature below.
  register: (di) =>
    registerInjectablesFromModules(di, [
      dock,
      docks,
      drafts,
      menu,
      presentation,
      releasedTabs,
      shortcuts,
      size,
      tabHost,
      tabsById,
      unsavedSecrets,
    ]),
  dependencies: [
    dropDownMenuFeature,
    errorBoundaryFeature,
    iconFeature,
    confirmDialogFeature,
    keyboardMouseShortcutsFeature,
    loggerFeature,
    persistedStateFeature,
    resizingAnchorFeature,
    tabKindsFeature,
    tabsFeature,
  ],
});

/** Shows the dock of each cluster below its views. */
export const clusterScopedDockViewFeature = getFeature({
  id: "cluster-scoped-dock-view",
  // These three are imported above but not registered by `dockViewFeature`, so that feature alone
  // does not bring them. This is also the one that depends on `mainViewSplitScreenFeature`, which
  // matters when a module is moved between the two.
  register: (di) => registerInjectablesFromModules(di, [activeDock, bringToFront, dockOfCluster]),
  dependencies: [dockViewFeature, mainViewSplitScreenFeature],
});
