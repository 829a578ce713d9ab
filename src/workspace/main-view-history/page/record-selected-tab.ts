/*
 * Adds an entry to the history whenever it is told of a selected tab. The entry finds its tab by a
 * comparison among the visible tabs, both to say whether it can be gone to and to go there.
 */
import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import {
  type MainViewTab,
  onSelectedTabChangeInjectionToken,
  selectTabByIdInjectionToken,
  tabsInjectionToken,
  visibleTabsInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { addToHistoryInjectionToken } from "#workspace/navigation/history/contracts.ts";
import { tabTypeInHistoryInjectionToken } from "../contracts.ts";

export const recordSelectedTabInjectable = getInjectable({
  id: "record-selected-tab",
  injectionToken: onSelectedTabChangeInjectionToken,
  instantiate: async (di) => {
    const add = di.inject(addToHistoryInjectionToken);
    const tabs = await di.inject(tabsInjectionToken);
    const visibleTabs = await di.inject(visibleTabsInjectionToken);

    return (tabId: string) => {
      const tab = tabs.get().find(({ id }) => id === tabId);
      const declaration = di
        .injectMany(tabTypeInHistoryInjectionToken)
        .find(({ tabType }) => tabType === tab?.type);

      if (!tab || (tab.kindTabId === undefined && !declaration)) {
        return;
      }

      // A tab of a kind is matched by type and `kindTabId`, so an entry for `a` also fits `a`
      // opened again under another `id`. An older tab must have the same `id`, unless its type is
      // declared as single.
      const isIt = (other: MainViewTab) => {
        if (tab.kindTabId !== undefined) {
          return other.type === tab.type && other.kindTabId === tab.kindTabId;
        }

        return declaration?.singleInstance ? other.type === tab.type : other.id === tab.id;
      };

      add({
        description:
          tab.kindTabId === undefined
            ? `Show "${tab.type}"`
            : `Show "${tab.kindTabId}" of "${tab.type}"`,
        isEnabled: computed(() => visibleTabs.get().some(isIt)),
        callback: async () => {
          // Looked up again when the user goes there. If no visible tab matches by then, nothing
          // is selected.
          const current = visibleTabs.get().find(isIt);
          await (current && (await di.inject(selectTabByIdInjectionToken))(current.id));
        },
      });
    };
  },
});
