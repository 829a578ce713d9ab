/*
 * Brings together what moves tabs and places into windows of their own and back. The application
 * window and the sub-windows have different parts in this, and both are registered here. Which
 * part is active where is decided by the injectables themselves, through the sub-window tag or a
 * listener's list of windows.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { subWindowRendererFeature } from "#shell/sub-windows/page/feature.ts";
import { windowMessagingRendererFeature } from "#shell/window-messaging/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import { historyNavigationFeature } from "#workspace/navigation/history/page/feature.ts";
import { navigationFeature } from "#workspace/navigation/page/feature.ts";
import * as backToMainView from "./back-to-main-view.tsx";
import * as docks from "./docks.ts";
import * as entries from "./entries.tsx";
import * as findTabs from "./find-tabs.ts";
import * as followWindows from "./follow-windows.ts";
import * as openWindows from "./open-windows.ts";
import * as places from "./places.ts";
import * as showTab from "./show-tab.ts";
import * as shownTabs from "./shown-tabs.ts";
import * as tabWindow from "./tab-window.tsx";
import * as typedTexts from "./typed-texts.ts";

/** Shows tabs of the main view, and places, in windows of their own. */
export const tabsInWindowsFeature = getFeature({
  id: "tabs-in-windows",
  // A module's injectables count only if the module is in this list. A forgotten one would still
  // compile where it is imported, but its listeners, buttons and menu items would be missing when
  // the program runs.
  register: (di) =>
    registerInjectablesFromModules(di, [
      backToMainView,
      docks,
      entries,
      findTabs,
      followWindows,
      openWindows,
      places,
      showTab,
      shownTabs,
      tabWindow,
      typedTexts,
    ]),
  dependencies: [
    dropDownMenuFeature,
    historyNavigationFeature,
    mainViewFeature,
    navigationFeature,
    persistedStateFeature,
    subWindowRendererFeature,
    windowMessagingRendererFeature,
  ],
});
