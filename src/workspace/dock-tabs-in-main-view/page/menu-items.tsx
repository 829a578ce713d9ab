/*
 * Offers by menu the same two moves as dragging does. The item in a dock tab's menu opens the tab
 * in the main view under its packed id, and the one in a main view tab's menu releases it there,
 * upon which the dock shows it again.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { getDropDownMenuItemInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { dockTabMenuKind } from "#workspace/dock/contracts.ts";
import {
  mainViewTabHostKind,
  mainViewTabMenuKind,
  mainViewTabMenuOrderNumbers,
} from "#workspace/main-view/contracts.ts";
import { releaseTabInjectionToken } from "#workspace/tabs/contracts.ts";
import { isDockTabKind, toMainViewTabId } from "../contracts.ts";
import { dockTabInMainView } from "./tab.tsx";

export const moveToMainViewMenuItem = getDropDownMenuItemInjectableBunch({
  id: "move-dock-tab-to-main-view-menu-item",
  kind: dockTabMenuKind,
  orderNumber: 500,
  Component: ({ data }) => {
    // The menu's data may also hold a `kindTab`. It does not get into the id, which is made from
    // `dockId` and `tabId` alone, so the id equals the one that dragging gives.
    const open = useInject(dockTabInMainView.openTab);

    return (
      <DropDownMenuAction $onClick={() => open({ tabId: toMainViewTabId(data) })}>
        Move to the main view
      </DropDownMenuAction>
    );
  },
});

export const moveToDockMenuItem = getDropDownMenuItemInjectableBunch({
  id: "move-tab-back-to-dock-menu-item",
  kind: mainViewTabMenuKind,
  orderNumber: mainViewTabMenuOrderNumbers.sectionEnd + 20,
  // The menu belongs to main view tabs of whatever kind, so the item shows nothing for a tab
  // without a `kindTab` or of another kind. The hook stands before that check because React needs
  // hooks to run in the same order on each render.
  Component: ({ data: { kindTab } }) => {
    const release = useInject(releaseTabInjectionToken.for(mainViewTabHostKind));

    return (
      kindTab &&
      isDockTabKind(kindTab.kind) && (
        <DropDownMenuAction $onClick={() => release(kindTab)}>
          Move back to the dock
        </DropDownMenuAction>
      )
    );
  },
});
