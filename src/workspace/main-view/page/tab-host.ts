/*
 * Answers the general requests about tabs, such as presenting, focusing or releasing one, for the
 * tab host kind of the main view. Each request is registered under a token narrowed with
 * mainViewTabHostKind and passed on to the main view model or to the set of busy tabs. Callers
 * speak of a kind and a tab of that kind, while the layout knows tabs by ids of its own, so
 * toKeptTab turns an incoming tab into a kept one and toTabToLookUp turns the selected one back.
 */
import { computed } from "mobx";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  createBusyTabs,
  focusTabInHostInjectionToken,
  forgetReleasedTabInjectionToken,
  presentTabInjectionToken,
  releaseTabInjectionToken,
  selectedTabInjectionToken,
  showTabIsBusyInjectionToken,
  tabIsOpenInHostInjectionToken,
  tabIsOpenInHostReactiveInjectionToken,
} from "#workspace/tabs/contracts.ts";
import { mainViewTabHostKind } from "../contracts.ts";
import { removeTabs } from "../tab-layout.ts";
import { mainViewInjectable, toKeptTabInjectable, toTabToLookUp } from "./main-view.ts";

// The main view as a host of tabs

export const presentTabInMainViewInjectable = getInjectable({
  id: "present-tab-in-main-view",
  injectionToken: presentTabInjectionToken.for(mainViewTabHostKind),
  instantiate: (di) => {
    const { open } = di.inject(mainViewInjectable);
    const toKeptTab = di.inject(toKeptTabInjectable);

    // The target is split off as the group to open in, so what reaches toKeptTab describes the tab
    // alone.
    return ({ target, ...tab }) => open(toKeptTab(tab), { groupId: target });
  },
});

export const tabIsOpenInMainViewInjectable = getInjectable({
  id: "tab-is-open-in-main-view",
  injectionToken: tabIsOpenInHostInjectionToken.for(mainViewTabHostKind),
  instantiate: (di) => {
    const { isLoaded, findTab } = di.inject(mainViewInjectable);

    return async (tab) => {
      // Before the kept layout has loaded, a tab that is part of it could be reported as absent.
      await isLoaded();

      return findTab(tab) !== undefined;
    };
  },
});

export const tabIsOpenInMainViewReactiveInjectable = getInjectable({
  id: "tab-is-open-in-main-view-reactive",
  injectionToken: tabIsOpenInHostReactiveInjectionToken.for(mainViewTabHostKind),
  instantiate: (di) => {
    const { findTab } = di.inject(mainViewInjectable);

    // Doesn't wait for loading, unlike the promise above: it is false while the tab isn't found,
    // and observers hear of it when that changes.
    return (tab) => computed(() => findTab(tab) !== undefined);
  },
});

export const focusTabInMainViewInjectable = getInjectable({
  id: "focus-tab-in-main-view",
  injectionToken: focusTabInHostInjectionToken.for(mainViewTabHostKind),
  instantiate: (di) => {
    const { isLoaded, findTab, select } = di.inject(mainViewInjectable);

    return async (address) => {
      await isLoaded();
      const tab = findTab(address);
      // An address that matches no tab ends here and leaves the selection as it is.
      await (tab && select(tab.id));
    };
  },
});

export const releaseTabOfMainViewInjectable = getInjectable({
  id: "release-tab-of-main-view",
  injectionToken: releaseTabInjectionToken.for(mainViewTabHostKind),
  instantiate: (di) => {
    const { change } = di.inject(mainViewInjectable);
    const toKeptTab = di.inject(toKeptTabInjectable);

    // Removal goes by id, so an id that the layout lacks takes no tab away. With the groups [a]
    // and [b], releasing a leaves [b] alone at the full width.
    return (tab) =>
      change((layout) => removeTabs(layout, [toKeptTab(tab).id]), { isRelease: true });
  },
});

export const forgetReleasedTabOfMainViewInjectable = getInjectable({
  id: "forget-released-tab-of-main-view",
  injectionToken: forgetReleasedTabInjectionToken.for(mainViewTabHostKind),
  instantiate: (di) => {
    const { forget } = di.inject(mainViewInjectable);
    const toKeptTab = di.inject(toKeptTabInjectable);

    return (tab) => forget(toKeptTab(tab));
  },
});

export const selectedTabOfMainViewInjectable = getInjectable({
  id: "selected-tab-of-main-view",
  injectionToken: selectedTabInjectionToken.for(mainViewTabHostKind),
  instantiate: (di) => {
    const { selectedTab } = di.inject(mainViewInjectable);

    return computed(() => {
      const tab = selectedTab.get();

      return tab && toTabToLookUp(tab);
    });
  },
});

/**
 * The tab header reads isBusy from the same object whose add is handed out below, so both have to
 * inject this one instead of creating their own.
 */
export const busyTabsInjectable = make("busy-tabs-of-main-view", createBusyTabs);

export const showTabOfMainViewIsBusyInjectable = getInjectable({
  id: "show-tab-of-main-view-is-busy",
  injectionToken: showTabIsBusyInjectionToken.for(mainViewTabHostKind),
  // The function is handed out without its object, so it has to work without "this".
  instantiate: (di) => di.inject(busyTabsInjectable).add,
});
