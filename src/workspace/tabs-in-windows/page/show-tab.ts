/*
 * Holds which tab this window shows and moves it from one tab to the next. showTab writes the
 * window's entry in the persisted map, from which shownTab is computed, and forgets earlier tabs
 * that the history no longer leads to. Tabs opened for the main view arrive through the diversion
 * and are recorded in the history, while a history item calls showTab without recording. The
 * diversion is given only in windows of our kind; others get undefined.
 */
import { computed, runInAction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { subWindowOnly } from "#core/container/window-only.ts";
import { parseSubWindowKindId } from "#shell/sub-windows/kinds/contracts.ts";
import { subWindowRefInjectionToken } from "#shell/window-messaging/contracts.ts";
import { mainViewTabHostKind } from "#workspace/main-view/contracts.ts";
import { navigatingOpensInWindowOfItsOwnInjectionToken } from "#workspace/navigation/contracts.ts";
import {
  addToHistoryInjectionToken,
  type HistoryItem,
  historyItemsInjectionToken,
} from "#workspace/navigation/history/contracts.ts";
import {
  divertTabOpeningsInjectionToken,
  forgetReleasedTabInjectionToken,
  isSameTab,
  type TabToLookUp,
} from "#workspace/tabs/contracts.ts";
import { tabWindowKind } from "../contracts.ts";
import { tabWindowsInjectable } from "./shown-tabs.ts";

const tags = [subWindowOnly];

/** The tab that this window shows, and how it comes to show another. */
export const shownTabInjectable = make("tab-of-this-window", (di) => {
  const { id, kindId } = di.inject(subWindowRefInjectionToken);
  const windows = di.inject(tabWindowsInjectable);
  const historyItems = di.inject(historyItemsInjectionToken);
  // Tells which tab a history item stands for. Being weak, it keeps no item alive that the history
  // has dropped.
  const tabOfItem = new WeakMap<HistoryItem, TabToLookUp>();
  // The tab asked for last, until it is written to the map. Without it a second call for the same
  // tab, made while the first still waits, would be recorded twice.
  let nextTab: TabToLookUp | undefined;

  const shownTab = computed(() => windows.reactive.current()?.get(id)?.shownTab);

  const recordShownTab = (tab: TabToLookUp) => {
    const item: HistoryItem = {
      description: `Show "${tab.tabId}" of "${tab.kind}"`,
      isEnabled: computed(() => {
        const shown = shownTab.get();

        return !shown || !isSameTab(shown, tab);
      }),
      // Going through the history must not add to it, or each step back would become a new item.
      callback: () => showTab(tab, { record: false }),
    };
    tabOfItem.set(item, tab);
    di.inject(addToHistoryInjectionToken)(item);
  };

  const showTab = async (tab: TabToLookUp, { record }: { readonly record: boolean }) => {
    const current = nextTab ?? shownTab.get();

    if (current && isSameTab(current, tab)) {
      return;
    }

    nextTab = tab;

    if (record) {
      recordShownTab(tab);
    }

    const state = await windows.promise();
    const { shownTab: before, earlierTabs = [] } = state.get(id) ?? {};
    // Say A is in earlierTabs, B is shown, C comes, and the history has items for B and C only.
    // Then earlier is A and B, the entry keeps B, and A is forgotten below. B, the tab just left,
    // would be kept even without an item.
    const reachable = [...historyItems].flatMap((item) => tabOfItem.get(item) ?? []);
    const isReachable = (its: TabToLookUp) => reachable.some((other) => isSameTab(its, other));
    const earlier = [...earlierTabs, ...(before ? [before] : [])].filter(
      (its, index, all) =>
        !isSameTab(its, tab) && all.findIndex((other) => isSameTab(its, other)) === index,
    );

    runInAction(() =>
      state.set(id, {
        shownTab: tab,
        earlierTabs: earlier.filter((its) => its === before || isReachable(its)),
      }),
    );

    // A later call may have put its own tab here while this one waited, and that has to stay.
    if (nextTab === tab) {
      nextTab = undefined;
    }

    const forget = di.inject(forgetReleasedTabInjectionToken.for(mainViewTabHostKind));
    await Promise.all(
      earlier.filter((its) => its !== before && !isReachable(its)).map((its) => forget(its)),
    );
  };

  return {
    isTabWindow: parseSubWindowKindId(kindId).kind === tabWindowKind,
    shownTab,
    awaitsTexts: computed(() => windows.reactive.current()?.get(id)?.awaitsTexts ?? false),
    recordShownTab,
    showTab,
  };
});

/** A diversion to this window of what would come to the main view. */
export const divertTabOpeningsInjectable = getInjectable({
  id: "divert-tab-openings-to-tab-window",
  injectionToken: divertTabOpeningsInjectionToken.for(mainViewTabHostKind),
  tags,
  instantiate: (di) => () => {
    const { isTabWindow, shownTab, showTab } = di.inject(shownTabInjectable);
    const show = di.inject(withOrphanPromiseForInjectionToken)("show-tab-in-window")(showTab);

    return isTabWindow
      ? {
          shownTab,
          showOpenedTab: (tab) => show(tab, { record: true }),
          showCopyOfTab: (tab) => show(tab, { record: true }),
        }
      : undefined;
  },
});

export const navigatingOpensInTabWindowInjectable = getInjectable({
  id: "navigating-opens-in-tab-window",
  injectionToken: navigatingOpensInWindowOfItsOwnInjectionToken,
  tags,
  instantiate: (di) => () => di.inject(shownTabInjectable).isTabWindow,
});
