/*
 * Declares two menus of a dock, and the rows that close tabs from the menu of a tab. The rows
 * share one builder and differ in a test on positions: it gets the index of a tab in the strip and
 * that of the menu's own tab. The ids of the tabs it accepts go to `close` of the dock in a single
 * call.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  getDropDownMenuItemInjectableBunch,
  getDropDownMenuKindInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { type DockTabProps, dockNewTabMenuKind, dockTabMenuKind } from "../contracts.ts";
import { dockInjectable } from "./docks.ts";

export const dockTabMenuKindInjectableBunch = getDropDownMenuKindInjectableBunch({
  id: "dock-tab-menu-kind",
  kind: dockTabMenuKind,
  description: "The menu of a tab of a dock. It opens on a right click.",
});

export const dockNewTabMenuKindInjectableBunch = getDropDownMenuKindInjectableBunch({
  id: "dock-new-tab-menu-kind",
  kind: dockNewTabMenuKind,
  description: "What can be opened in the dock of a cluster.",
});

/** A row that closes some of the tabs beside the one whose menu it is in. */
const getClosingItem = (
  id: string,
  label: string,
  orderNumber: number,
  isClosed: (index: number, indexOfTab: number) => boolean,
) =>
  getDropDownMenuItemInjectableBunch({
    id,
    kind: dockTabMenuKind,
    orderNumber,
    Component: observer(({ data: { dockId, tabId } }: { readonly data: DockTabProps }) => {
      const { tabsInStrip, close } = useInject(dockInjectable, dockId);
      // Reading the strip while rendering lets the observer render again when the strip changes,
      // so the indexes follow it.
      const tabs = tabsInStrip.get();
      const indexOfTab = tabs.findIndex((tab) => tab.id === tabId);
      // With a, b and c in the strip and the menu on b, `indexOfTab` is 1: "Close to the right"
      // gives c, and "Close all others" gives a and c. On c, closing to the right gives an empty
      // list, which disables the row.
      const closed = tabs.filter((_, index) => isClosed(index, indexOfTab)).map((tab) => tab.id);

      return (
        <DropDownMenuAction $enabled={closed.length > 0} $onClick={() => close(closed)}>
          {label}
        </DropDownMenuAction>
      );
    }),
  });

export const closeDockTabMenuItem = getClosingItem(
  "close-dock-tab-menu-item",
  "Close",
  100,
  (index, indexOfTab) => index === indexOfTab,
);

export const closeAllDockTabsMenuItem = getClosingItem(
  "close-all-dock-tabs-menu-item",
  "Close all",
  200,
  () => true,
);

export const closeOtherDockTabsMenuItem = getClosingItem(
  "close-other-dock-tabs-menu-item",
  "Close all others",
  300,
  (index, indexOfTab) => index !== indexOfTab,
);

export const closeDockTabsToTheRightMenuItem = getClosingItem(
  "close-dock-tabs-to-the-right-menu-item",
  "Close to the right",
  400,
  (index, indexOfTab) => index > indexOfTab,
);
