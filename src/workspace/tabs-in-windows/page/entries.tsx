/*
 * Offers two ways to move a tab of the main view into its own window: an entry in the tab's menu,
 * and dragging the tab out of the window. Both end in the same service, which gets the tab and
 * does the moving.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { getDropDownMenuItemInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { OpenInNewIcon } from "#ui/components/icons/named-icons.tsx";
import {
  mainViewTabHostKind,
  mainViewTabMenuKind,
  mainViewTabMenuOrderNumbers,
  tabOfMainViewTabInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { getTabDraggedOutOfWindowInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";
import { moveTabIntoWindowInjectionToken } from "../contracts.ts";
import { canMoveIntoWindowInjectable } from "./open-windows.ts";

export const openInNewWindowMenuItem = getDropDownMenuItemInjectableBunch({
  id: "open-tab-in-new-window-menu-item",
  kind: mainViewTabMenuKind,
  orderNumber: mainViewTabMenuOrderNumbers.sectionEnd + 10,
  // The menu knows only the tab's id, so the tab is looked up first. The entry is left out if
  // there is no such tab or if it can't move into a window.
  Component: ({ data: { tabId } }) => {
    const tabOf = useInject(tabOfMainViewTabInjectionToken);
    const moveIntoWindow = useInject(moveTabIntoWindowInjectionToken);
    const canMoveIntoWindow = useInject(canMoveIntoWindowInjectable);
    const tab = tabOf(tabId);

    return (
      tab &&
      canMoveIntoWindow(tab) && (
        <DropDownMenuAction Icon={OpenInNewIcon} $onClick={() => moveIntoWindow(tab)}>
          Open in new window
        </DropDownMenuAction>
      )
    );
  },
});

export const tabDraggedOutOfWindow = getTabDraggedOutOfWindowInjectableBunch({
  id: "move-dragged-tab-into-window",
  tabHostKind: mainViewTabHostKind,
  handle: {
    consumptions: [moveTabIntoWindowInjectionToken],
    // In a handler, injecting gives a function that yields the service, hence the extra call
    // before the tab is passed. The promise is returned, so the caller can wait for the move.
    instantiate:
      (di) =>
      () =>
      ({ tab }) =>
        di.inject(moveTabIntoWindowInjectionToken)()(tab),
  },
});
