/*
 * Opens windows for tabs and places, each under a fresh random id. openTabWindow writes the entry
 * that the new window reads as it begins, and then opens the window; moving a tab and opening a
 * place are both built on it. A move first asks whether the tab has to stay, and has the main view
 * release it only after the window is open.
 */
import { runInAction } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { OpeningOptions } from "#shell/sub-windows/contracts.ts";
import { mainViewTabHostKind } from "#workspace/main-view/contracts.ts";
import {
  releaseTabInjectionToken,
  showTabIsBusyInjectionToken,
  type TabToLookUp,
} from "#workspace/tabs/contracts.ts";
import {
  moveTabIntoWindowInjectionToken,
  openPlaceInNewWindowInjectionToken,
  tabStaysInMainViewInjectionToken,
} from "../contracts.ts";
import { type TabWindow, tabWindowsInjectable } from "./shown-tabs.ts";
import { tabWindow } from "./tab-window.tsx";

export const openTabWindowInjectable = make(
  "open-tab-window",
  (di) =>
    async (
      content: Omit<TabWindow, "earlierTabs">,
      {
        onWindowChosen = noop,
        ...options
      }: OpeningOptions & { readonly onWindowChosen?: (id: string) => void } = {},
    ) => {
      const id = di.inject(getRandomIdInjectionToken)();
      const windows = await di.inject(tabWindowsInjectable).promise();
      // The entry has to be there before the window is, since beginTabWindow looks up its tab or
      // place by this id.
      runInAction(() => windows.set(id, { ...content, earlierTabs: [] }));
      // Told before the window opens, so that the caller can already refer to it while
      // openSubWindow is pending.
      onWindowChosen(id);

      try {
        await di.inject(tabWindow.openSubWindow)({ ...options, id, params: undefined });
      } catch (error) {
        // A window that failed to open must leave no entry, or reopenTabWindows would try it again
        // at the next start.
        runInAction(() => windows.delete(id));

        throw error;
      }

      return id;
    },
);

export const canMoveIntoWindowInjectable = make(
  "can-move-into-window",
  (di) => (tab: TabToLookUp) =>
    !di.injectMany(tabStaysInMainViewInjectionToken).some((stays) => stays(tab)),
);

export const moveTabIntoWindowInjectable = provide(
  moveTabIntoWindowInjectionToken,
  (di) => async (tab) => {
    if (!di.inject(canMoveIntoWindowInjectable)(tab)) {
      return false;
    }

    const endBusy = di.inject(showTabIsBusyInjectionToken.for(mainViewTabHostKind))(tab);

    try {
      // If this fails, the tab has not been released yet and stays in the main view. awaitsTexts
      // keeps the new window at its spinner until its request for the typed texts has ended.
      await di.inject(openTabWindowInjectable)(
        { shownTab: tab, awaitsTexts: true },
        { atCursor: true },
      );
      await di.inject(releaseTabInjectionToken.for(mainViewTabHostKind))(tab);

      return true;
    } catch (error) {
      di.inject(showErrorNotificationInjectionToken)(
        `The tab could not be opened in a new window: ${formatUnknownError(error)}`,
      );

      return false;
    } finally {
      endBusy();
    }
  },
);

export const openPlaceInNewWindowInjectable = provide(
  openPlaceInNewWindowInjectionToken,
  (di) => (place, options) => di.inject(openTabWindowInjectable)({ place }, options),
);
