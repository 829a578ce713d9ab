import { getInjectable } from "#core/container/injectable.ts";
import { dockTabDraggableInjectionToken } from "#workspace/dock/contracts.ts";
import { tabDroppedIntoMainViewContext } from "#workspace/main-view/contracts.ts";
import { dockTabInMainView, toMainViewTabId } from "./tab.tsx";

export const dockTabDraggableIntoMainViewInjectable = getInjectable({
  id: "dock-tab-draggable-into-main-view",
  injectionToken: dockTabDraggableInjectionToken,
  instantiate: (di) => {
    const open = di.inject(dockTabInMainView.openTab);

    return (tab) => ({
      $draggable: tabDroppedIntoMainViewContext.draggable({
        open: () => open({ tabId: toMainViewTabId(tab) }),
      }),
    });
  },
});
