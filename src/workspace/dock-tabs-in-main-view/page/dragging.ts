/*
 * Lets a tab be dragged between its dock and the main view, in both directions. Dropped into the
 * main view, it opens there under an id that packs the dock's id and the tab's. Dropped on the
 * dock, that id is unpacked to find the dock's bounds, and the main view releases the tab.
 */
import { getInjectable } from "#core/container/injectable.ts";
import {
  dockTabDraggableInjectionToken,
  getBoundsOfDockInjectionToken,
} from "#workspace/dock/contracts.ts";
import {
  getTabDropPlaceInjectableBunch,
  mainViewTabHostKind,
  tabDroppedIntoMainViewContext,
} from "#workspace/main-view/contracts.ts";
import { releaseTabInjectionToken } from "#workspace/tabs/contracts.ts";
import { isDockTabKind, toDockTabProps, toMainViewTabId } from "../contracts.ts";
import { dockTabInMainView } from "./tab.tsx";

export const dockTabDraggableIntoMainViewInjectable = getInjectable({
  id: "dock-tab-draggable-into-main-view",
  injectionToken: dockTabDraggableInjectionToken,
  instantiate: (di) => {
    const open = di.inject(dockTabInMainView.openTab);

    return (tab) => ({
      $draggable: tabDroppedIntoMainViewContext.draggable({
        // For `{ dockId: "prod", tabId: "1" }` this opens the main view tab `["prod","1"]`.
        open: () => open({ tabId: toMainViewTabId(tab) }),
      }),
    });
  },
});

/** Takes the tabs back that have come from the dock. */
export const dockAsDropPlace = getTabDropPlaceInjectableBunch({
  id: "dock",
  place: {
    consumptions: [getBoundsOfDockInjectionToken, releaseTabInjectionToken],
    instantiate: (di) => () => ({
      // The kind is checked first, since the id of another kind's tab need not be a packed pair
      // that can be parsed. The bounds are those of the dock named in the id, and are undefined
      // while that dock is not shown.
      boundsFor: ({ kind, tabId }) =>
        isDockTabKind(kind)
          ? di.inject(getBoundsOfDockInjectionToken)(toDockTabProps(tabId).dockId)()
          : undefined,
      take: di.inject(releaseTabInjectionToken.for(mainViewTabHostKind))(),
    }),
  },
});
