/*
 * Gives the tab windows whose shown tab belongs to a cluster, each with a function to close it. A
 * window that shows no tab yet is left out. Closing drops the entry, closes the window and then
 * forgets its tabs, the shown one as well as the earlier ones.
 */
import { runInAction } from "mobx";
import { provide } from "#core/container/injectable.ts";
import {
  clusterIdOfAddressedTabInjectionToken,
  mainViewTabHostKind,
} from "#workspace/main-view/contracts.ts";
import { forgetReleasedTabInjectionToken } from "#workspace/tabs/contracts.ts";
import { tabWindowsOfClusterInjectionToken } from "../contracts.ts";
import { tabWindowOfIdInjectable } from "./places.ts";
import { tabWindowsInjectable } from "./shown-tabs.ts";
import { tabWindow } from "./tab-window.tsx";

export const tabWindowsOfClusterInjectable = provide(
  tabWindowsOfClusterInjectionToken,
  (di) => async (clusterId) => {
    const windows = await di.inject(tabWindowsInjectable).promise();
    const getClusterId = di.inject(clusterIdOfAddressedTabInjectionToken);
    const forget = di.inject(forgetReleasedTabInjectionToken.for(mainViewTabHostKind));

    return [...windows]
      .filter(([, { shownTab }]) => shownTab && getClusterId(shownTab) === clusterId)
      .map(([id, { shownTab, earlierTabs }]) => ({
        window: di.inject(tabWindowOfIdInjectable, id),
        close: async () => {
          // Dropped first, so that reopenTabWindows doesn't bring the window back at the next
          // start.
          runInAction(() => windows.delete(id));
          await di.inject(tabWindow.closeSubWindow)(id);
          await Promise.all([...earlierTabs, ...(shownTab ? [shownTab] : [])].map(forget));
        },
      }));
  },
);
