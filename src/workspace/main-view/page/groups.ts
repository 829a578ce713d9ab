/*
 * Lets other features read and rearrange the tab groups without handling the kept layout
 * themselves. Reading goes through one computed that joins the groups of the layout with the
 * visible tabs. The commands pass functions of the tab layout to the main view's change, which
 * persists the result and tells of it. What needs the restored tabs waits for them to be loaded
 * first.
 */
import { sumBy } from "es-toolkit";
import { computed } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import {
  arrangeMainViewTabsInjectionToken,
  gatherMainViewTabGroupsInjectionToken,
  getMainViewTabLayoutInjectionToken,
  mainViewTabGroupsInjectionToken,
  moveTabToGroupInjectionToken,
} from "../contracts.ts";
import { arrangeTabs, gatherGroups, moveTab } from "../tab-layout.ts";
import { mainViewInjectable } from "./main-view.ts";

export const mainViewTabGroupsInjectable = provide(mainViewTabGroupsInjectionToken, (di) => {
  const { layout, visibleTabs } = di.inject(mainViewInjectable);

  return computed(() => {
    const { groups, focusedGroupId } = layout.get();

    // A group stays in the list when its tabs are hidden, so tabIds may be empty, and
    // selectedTabId may name a tab that isn't among them.
    return groups.map(({ id, selectedTabId, ephemeralTabId, width }) => ({
      id,
      tabIds: visibleTabs
        .get()
        .filter(({ groupId }) => groupId === id)
        .map((tab) => tab.id),
      selectedTabId,
      ephemeralTabId,
      widthShare: width,
      isFocused: id === focusedGroupId,
    }));
  });
});

export const getMainViewTabLayoutInjectable = provide(
  getMainViewTabLayoutInjectionToken,
  (di) => async () => {
    // Until the persisted tabs are loaded, the layout is an empty fallback, which a caller would
    // take for the user's own.
    await di.inject(mainViewInjectable).isLoaded();
    const groups = di.inject(mainViewTabGroupsInjectable).get();

    // Groups are told apart by their place here, not by id. The index of the focused one is -1 if
    // none is.
    return {
      groups: groups.map(({ tabIds, selectedTabId, widthShare }) => ({
        tabIds,
        selectedTabId,
        widthShare,
      })),
      focusedGroupIndex: groups.findIndex(({ isFocused }) => isFocused),
    };
  },
);

export const moveTabToGroupInjectable = provide(moveTabToGroupInjectionToken, (di) => {
  const { change, visibleTabs } = di.inject(mainViewInjectable);

  return (tabId, groupId, index = Number.POSITIVE_INFINITY) => {
    // The index counts visible tabs without the moved one. Moving a to index 1 among a, b and c
    // leaves b and c, so c is named as the tab to go before. The default of infinity finds no tab,
    // just as an index past the end does.
    const others = visibleTabs.get().filter((tab) => tab.groupId === groupId && tab.id !== tabId);
    void change((layout) => moveTab(layout, tabId, groupId, others[index]?.id));
  };
});

export const gatherMainViewTabGroupsInjectable = provide(
  gatherMainViewTabGroupsInjectionToken,
  (di) => () => di.inject(mainViewInjectable).change(gatherGroups),
);

export const arrangeMainViewTabsInjectable = provide(arrangeMainViewTabsInjectionToken, (di) => {
  const { isLoaded, layout, visibleTabs, change } = di.inject(mainViewInjectable);

  const tellTelemetry = di.inject(tellTelemetryInjectionToken);

  return async (arrangement) => {
    await isLoaded();
    const visibleTabIds = visibleTabs.get().map(({ id }) => id);
    // Has to be read before the change, since the layout gives the new groups afterwards.
    const groupCountBefore = layout.get().groups.length;

    await change((layout) =>
      arrangeTabs(layout, arrangement, visibleTabIds, di.inject(getRandomIdInjectionToken)),
    );

    // Told after the change has resolved, so one that throws is not counted. The count of tabs
    // sums those that the arrangement names: groups of 2 and 3 tabs give 5.
    tellTelemetry({
      name: "main-view",
      action: "arrange-tabs",
      userInteraction: false,
      params: {
        groupCountBefore,
        groupCount: layout.get().groups.length,
        movedTabCount: sumBy(arrangement.groups, ({ tabIds }) => tabIds.length),
      },
    });
  };
});
