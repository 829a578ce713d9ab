import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { keyboardMouseShortcutsFeature } from "#ui/components/shortcuts/feature.ts";
import { dockViewFeature } from "#workspace/dock/page/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import * as dragging from "./dragging.ts";
import * as menuItems from "./menu-items.tsx";
import * as shownInMainView from "./shown-in-main-view.ts";
import * as tab from "./tab.tsx";

/** Gives terminals, logs and editors of the dock the room of the main view, once the user wants it. */
export const dockTabsIntoMainViewFeature = getFeature({
  id: "dock-tabs-into-main-view",
  register: (di) => registerInjectablesFromModules(di, [dragging, menuItems, shownInMainView, tab]),
  dependencies: [
    dockViewFeature,
    dropDownMenuFeature,
    keyboardMouseShortcutsFeature,
    mainViewFeature,
  ],
});
