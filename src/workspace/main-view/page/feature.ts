/*
 * Declares two container features for the open tabs: one registers their state and what is derived
 * from it, the other what shows them in groups and lets the user rearrange them. The second
 * depends on the first, so the state can be registered without strips, menus or shortcuts, but not
 * the other way round. Modules are imported as namespaces, so that their exports are handed to the
 * container together.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { resizingAnchorFeature } from "#ui/components/resizing-anchor/feature.ts";
import { keyboardMouseShortcutsFeature } from "#ui/components/shortcuts/feature.ts";
import { tabsFeature } from "#ui/components/tabs/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { historyFeature } from "#workspace/navigation/history/page/feature.ts";
import { tabKindsFeature } from "#workspace/tabs/declaring/feature.ts";
import { rootLayoutFeature } from "#workspace/window-root/page/feature.ts";
import * as activeCluster from "./active-cluster.ts";
import * as currentCluster from "./current-cluster.ts";
import * as drag from "./drag.tsx";
import * as groups from "./groups.ts";
import * as mainView from "./main-view.ts";
import * as menu from "./menu.tsx";
import * as presentation from "./presentation.tsx";
import * as shortcuts from "./shortcuts.ts";
import * as shownOutside from "./shown-outside.tsx";
import * as stripActions from "./strip-actions.tsx";
import * as tabHost from "./tab-host.ts";
import * as tabsById from "./tabs-by-id.ts";
import * as view from "./view.tsx";

/** The tabs that the user has open. */
export const mainViewFeature = getFeature({
  id: "main-view",
  // What shows a tab outside the main view is registered here, not with the split screen, since it
  // needs just the ids and presentations that the other modules of this list provide.
  register: (di) =>
    registerInjectablesFromModules(di, [
      activeCluster,
      currentCluster,
      mainView,
      presentation,
      shownOutside,
      tabHost,
      tabsById,
    ]),
  dependencies: [historyFeature, loggerFeature, persistedStateFeature, tabKindsFeature],
});

/** Shows them in groups side by side, in the middle of the application window. */
export const mainViewSplitScreenFeature = getFeature({
  id: "main-view-split-screen",
  // The groups, the menu, the shortcuts and the strip actions inject the state that
  // mainViewFeature registers, hence that dependency. TabGroup is a plain component that is
  // rendered, not injected, so its module is in neither list.
  register: (di) =>
    registerInjectablesFromModules(di, [drag, groups, menu, shortcuts, stripActions, view]),
  dependencies: [
    dropDownMenuFeature,
    errorBoundaryFeature,
    keyboardMouseShortcutsFeature,
    mainViewFeature,
    resizingAnchorFeature,
    rootLayoutFeature,
    tabsFeature,
    tellingTelemetryFeature,
  ],
});
