/*
 * Declares the menu of a main view tab and its rows for closing tabs. One factory makes the
 * closing rows, which differ in label, place and a predicate that picks tabs from the group of the
 * clicked one. A row derives its list from the visible tabs as it renders, so hidden tabs stay
 * open. It hands over the ids in a single call, so that the layout changes once for all of them.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  getDropDownMenuItemInjectableBunch,
  getDropDownMenuKindInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import {
  DropDownMenuAction,
  DropDownMenuSeparator,
} from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import {
  type MainViewTab,
  mainViewTabMenuKind,
  mainViewTabMenuOrderNumbers,
} from "../contracts.ts";
import { mainViewInjectable } from "./main-view.ts";

export const mainViewTabMenuKindInjectableBunch = getDropDownMenuKindInjectableBunch({
  id: "main-view-tab-menu-kind",
  kind: mainViewTabMenuKind,
  description: "The menu of a tab of the main view. It opens on a right click.",
});

/** A row that closes some of the tabs beside the one whose menu it is in. */
const getClosingItem = (
  id: string,
  label: string,
  orderNumber: number,
  isClosed: (other: MainViewTab, tab: MainViewTab) => boolean,
) =>
  getDropDownMenuItemInjectableBunch({
    id,
    kind: mainViewTabMenuKind,
    orderNumber,
    Component: observer(({ data: { tabId } }: { readonly data: { readonly tabId: string } }) => {
      const { visibleTabs, close } = useInject(mainViewInjectable);
      // Undefined once the tab is closed or hidden while its menu is open. Nothing matches then,
      // and the row is disabled.
      const tab = visibleTabs.get().find((its) => its.id === tabId);
      const closed = visibleTabs
        .get()
        .filter((other) => tab && other.groupId === tab.groupId && isClosed(other, tab))
        .map((other) => other.id);

      // With nothing to close, the row stays in its place and is disabled, so the menu doesn't
      // change its shape from tab to tab.
      return (
        <DropDownMenuAction $enabled={closed.length > 0} $onClick={() => close(closed)}>
          {label}
        </DropDownMenuAction>
      );
    }),
  });

/**
 * These are order numbers. The close here is not the function of the same name that a row takes
 * from the main view.
 */
const { close, closeAll, closeAllOthers, closeToTheRight, sectionEnd } =
  mainViewTabMenuOrderNumbers;

export const closeTabMenuItem = getClosingItem(
  "close-main-view-tab-menu-item",
  "Close",
  close,
  (other, tab) => other.id === tab.id,
);

/**
 * The factory has already narrowed the choice to the group of the tab, so this doesn't reach the
 * groups beside it.
 */
export const closeAllTabsMenuItem = getClosingItem(
  "close-all-main-view-tabs-menu-item",
  "Close all",
  closeAll,
  () => true,
);

export const closeOtherTabsMenuItem = getClosingItem(
  "close-other-main-view-tabs-menu-item",
  "Close all others",
  closeAllOthers,
  (other, tab) => other.id !== tab.id,
);

/**
 * Order numbers count from 0 within a group. In a, b, c and d, the menu of b closes c and d, as 2
 * and 3 are greater than 1. On the last tab the row is disabled.
 */
export const closeTabsToTheRightMenuItem = getClosingItem(
  "close-main-view-tabs-to-the-right-menu-item",
  "Close to the right",
  closeToTheRight,
  (other, tab) => other.orderNumber > tab.orderNumber,
);

export const endOfClosingMenuItems = getDropDownMenuItemInjectableBunch({
  id: "end-of-closing-main-view-tab-menu-items",
  kind: mainViewTabMenuKind,
  orderNumber: sectionEnd,
  Component: DropDownMenuSeparator,
});
