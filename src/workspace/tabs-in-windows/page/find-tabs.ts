/*
 * Finds tab windows by the tab they show, and closes matching tabs both in the main view and in
 * windows of their own. Both uses go through one search over the persisted map of windows, which
 * yields ids: one turns them into window references, the other closes each window by its id.
 * Closing a window changes the map first and shuts the real window last.
 */
import { runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import {
  closeTabsInjectionToken,
  mainViewTabHostKind,
  mainViewTabIdsInjectionToken,
  tabOfMainViewTabInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { forgetReleasedTabInjectionToken, type TabToLookUp } from "#workspace/tabs/contracts.ts";
import { closeTabsEverywhereInjectionToken, findTabWindowsInjectionToken } from "../contracts.ts";
import { tabWindowOfIdInjectable } from "./places.ts";
import { tabWindowsInjectable } from "./shown-tabs.ts";
import { tabWindow } from "./tab-window.tsx";

export const findIdsOfTabWindowsInjectable = make(
  "find-ids-of-tab-windows",
  (di) =>
    async (matches: (tab: TabToLookUp) => boolean): Promise<readonly string[]> => {
      const windows = await di.inject(tabWindowsInjectable).promise();

      // Only the tab on show is asked about: a window still without one, as when it was opened for
      // a place, is left out, and earlierTabs are not looked at.
      return [...windows].flatMap(([id, { shownTab }]) =>
        shownTab && matches(shownTab) ? [id] : [],
      );
    },
);

export const findTabWindowsInjectable = provide(
  findTabWindowsInjectionToken,
  (di) => async (matches) =>
    (await di.inject(findIdsOfTabWindowsInjectable)(matches)).map((id) =>
      di.inject(tabWindowOfIdInjectable, id),
    ),
);

/** Closes a window together with its tabs. */
export const closeTabWindowInjectable = make("close-tab-window", (di) => async (id: string) => {
  const forget = di.inject(forgetReleasedTabInjectionToken.for(mainViewTabHostKind));
  const windows = await di.inject(tabWindowsInjectable).promise();
  const { shownTab, earlierTabs = [] } = windows.get(id) ?? {};
  // With its entry gone the window is not opened again at the next start, and the delayed close in
  // follow-windows.ts finds no tabs left to forget.
  runInAction(() => windows.delete(id));
  await Promise.all([...earlierTabs, ...(shownTab ? [shownTab] : [])].map(forget));
  // It may be this one.
  await di.inject(tabWindow.closeSubWindow)(id);
});

export const closeTabsEverywhereInjectable = provide(
  closeTabsEverywhereInjectionToken,
  (di) => async (matches) => {
    const getTab = await di.inject(tabOfMainViewTabInjectionToken);
    const tabIds = await di.inject(mainViewTabIdsInjectionToken)();
    const windowIds = await di.inject(findIdsOfTabWindowsInjectable)(matches);
    const isIt = (id: string) => {
      const tab = getTab(id);

      return tab !== undefined && matches(tab);
    };

    await Promise.all([
      ...windowIds.map(di.inject(closeTabWindowInjectable)),
      di.inject(closeTabsInjectionToken)(tabIds.filter(isIt)),
    ]);
  },
);
