/*
 * Offers the main view's tabs to other code by their ids: listing, finding, selecting, creating
 * and closing them. What is registered here is a thin layer over the main view model, which holds
 * the tabs, the layout and the selection. The variants differ in when they wait for the kept
 * layout: some wait while being injected and then give live values, some wait at each call, and
 * the reactive ones don't wait and change as the layout does. Entries that are keyed by a string,
 * a tab id or a tab type, keep one instance for each key.
 */
import { computed } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  closeAllTabsInjectionToken,
  closeSelectedTabInjectionToken,
  closeTabInjectionToken,
  closeTabsForKindInjectionToken,
  closeTabsInjectionToken,
  createEphemeralTabInjectionToken,
  createTabInjectionToken,
  ephemeralTabIdInjectionToken,
  findTabIdInjectionToken,
  findVisibleTabIdInjectionToken,
  focusViewInFrontInjectionToken,
  getMainViewTabLifespanPersistedInjectionToken,
  isTabMetadataValidInjectionToken,
  type MainViewTab,
  mainViewTabIdsInjectionToken,
  mainViewTabIdsReactiveInjectionToken,
  mainViewTabIsInFrontInjectionToken,
  numberOfTabsInjectionToken,
  selectedTabIdForSiblingsInjectionToken,
  selectedTabIdForSiblingsReactiveInjectionToken,
  selectedTabIdInjectionToken,
  selectedTabIdReactiveInjectionToken,
  selectedTabReactiveInjectionToken,
  selectFirstVisibleTabInjectionToken,
  selectTabByIdInjectionToken,
  setTabAsNotEphemeralInjectionToken,
  tabIsHiddenInjectionToken,
  tabOfMainViewTabInjectionToken,
  tabsInjectionToken,
  visibleTabsInjectionToken,
} from "../contracts.ts";
import { getFocusedGroup, isKeptTab, makePermanent } from "../tab-layout.ts";
import { getStorageKeyOfTab, mainViewInjectable, toTabToLookUp } from "./main-view.ts";

// What others do with tabs by the main view's own ids

export const tabsInjectable = getInjectable({
  id: "main-view-tabs",
  injectionToken: tabsInjectionToken,
  // The wait happens once, on injection. What comes back is the observable list itself, so later
  // changes are seen through get() without injecting again.
  instantiate: async (di) => {
    const { isLoaded, tabs } = di.inject(mainViewInjectable);
    await isLoaded();

    return tabs;
  },
});

/**
 * Waits like the full list above, but leaves out the hidden tabs. Closing all tabs and selecting
 * the first one go by this narrower list, too.
 */
export const visibleTabsInjectable = provide(visibleTabsInjectionToken, async (di) => {
  const { isLoaded, visibleTabs } = di.inject(mainViewInjectable);
  await isLoaded();

  return visibleTabs;
});

/**
 * Hands out the guard itself, not a result: the outer function is the factory. The same guard
 * filters kept tabs when a layout is repaired, so both agree on what a valid tab is.
 */
export const isTabMetadataValidInjectable = provide(
  isTabMetadataValidInjectionToken,
  () => isKeptTab,
);

export const tabIsHiddenInjectable = getInjectable({
  id: "main-view-tab-is-hidden",
  injectionToken: tabIsHiddenInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, tabId) => {
    const { tabs, isHidden } = di.inject(mainViewInjectable);

    // An id that no tab has gives false, the same as a visible tab, so this can't tell whether a
    // tab exists.
    return computed(() => tabs.get().some((tab) => tab.id === tabId && isHidden(tab)));
  },
});

export const mainViewTabIdsReactiveInjectable = provide(
  mainViewTabIdsReactiveInjectionToken,
  (di) => {
    const { tabs } = di.inject(mainViewInjectable);

    return computed(() => tabs.get().map(({ id }) => id));
  },
);

/**
 * Unlike the reactive variant, each call waits for loading and returns a plain array of that
 * moment, which doesn't follow later changes.
 */
export const mainViewTabIdsInjectable = provide(mainViewTabIdsInjectionToken, (di) => {
  const { isLoaded, tabs } = di.inject(mainViewInjectable);

  return async () => {
    await isLoaded();

    return tabs.get().map(({ id }) => id);
  };
});

export const numberOfTabsInjectable = provide(numberOfTabsInjectionToken, (di) => {
  const { tabs } = di.inject(mainViewInjectable);

  // Counts hidden tabs as well, so it can be above the number of tabs that the user sees.
  return computed(() => tabs.get().length);
});

export const tabOfMainViewTabInjectable = getInjectable({
  id: "tab-of-main-view-tab",
  injectionToken: tabOfMainViewTabInjectionToken,
  instantiate: async (di) => {
    const { isLoaded, tabs } = di.inject(mainViewInjectable);
    await isLoaded();

    // Once injected, the lookup is synchronous and reads the current tabs at each call. An unknown
    // id gives undefined.
    return (tabId: string) => {
      const tab = tabs.get().find(({ id }) => id === tabId);

      return tab && toTabToLookUp(tab);
    };
  },
});

// The tab in front

export const selectedTabReactiveInjectable = provide(
  selectedTabReactiveInjectionToken,
  (di) => di.inject(mainViewInjectable).selectedTab,
);

export const selectedTabIdReactiveInjectable = provide(
  selectedTabIdReactiveInjectionToken,
  (di) => {
    const { selectedTab } = di.inject(mainViewInjectable);

    // Undefined while no tab is selected, for instance when the focused group is empty.
    return computed(() => selectedTab.get()?.id);
  },
);

export const selectedTabIdInjectable = getInjectable({
  id: "selected-main-view-tab-id",
  injectionToken: selectedTabIdInjectionToken,
  instantiate: async (di) => {
    // The computed would also work before loading, but it could then say that nothing is selected
    // although the kept layout has a selection.
    await di.inject(mainViewInjectable).isLoaded();

    return di.inject(selectedTabIdReactiveInjectable);
  },
});

export const selectedTabIdForSiblingsReactiveInjectable = provide(
  selectedTabIdForSiblingsReactiveInjectionToken,
  (di) => di.inject(selectedTabIdReactiveInjectable),
);

/**
 * Gives the id itself instead of an observable: it waits for loading and then reads the selection
 * of that moment.
 */
export const selectedTabIdForSiblingsInjectable = provide(
  selectedTabIdForSiblingsInjectionToken,
  (di) => async () => (await di.inject(selectedTabIdInjectable)).get(),
);

export const mainViewTabIsInFrontInjectable = getInjectable({
  id: "main-view-tab-is-in-front",
  injectionToken: mainViewTabIsInFrontInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, tabId) => {
    const selectedTabId = di.inject(selectedTabIdReactiveInjectable);

    // MobX tells observers of a computed only when its result changes. When the selection goes
    // from a to b, the headers of a and b render again for this, and those of the other tabs
    // don't.
    return computed(() => selectedTabId.get() === tabId);
  },
});

export const selectTabByIdInjectable = getInjectable({
  id: "select-main-view-tab-by-id",
  injectionToken: selectTabByIdInjectionToken,
  instantiate: async (di) => {
    const { isLoaded, select } = di.inject(mainViewInjectable);
    await isLoaded();

    return select;
  },
});

/**
 * Reads the layout when called, not when injected, so it acts on the group that has the focus at
 * that time.
 */
export const focusViewInFrontInjectable = provide(focusViewInFrontInjectionToken, (di) => {
  const { layout } = di.inject(mainViewInjectable);

  return () => {
    const { id } = getFocusedGroup(layout.get());
    // The id of a group can come from persisted data, so it is escaped before it becomes part of a
    // selector. The child combinator picks the group's own panel and not one nested deeper in its
    // content.
    const view = document.querySelector<HTMLElement>(
      `[data-tab-group-test="${CSS.escape(id)}"] > [role="tabpanel"]`,
    );

    // Focus that is already inside the view stays where it is, so a field in use doesn't lose it
    // to the panel around it. Without a matching panel both steps do nothing.
    if (!view?.contains(document.activeElement)) {
      view?.focus({ preventScroll: true });
    }
  };
});

export const selectFirstVisibleTabInjectable = provide(
  selectFirstVisibleTabInjectionToken,
  (di) => {
    const { isLoaded, visibleTabs, select } = di.inject(mainViewInjectable);

    return async () => {
      await isLoaded();
      // With no visible tab, first is undefined and the selection stays as it is.
      const [first] = visibleTabs.get();
      await (first && select(first.id));
    };
  },
);

export const ephemeralTabIdInjectable = provide(ephemeralTabIdInjectionToken, (di) => {
  const { layout } = di.inject(mainViewInjectable);

  // Each group can have an ephemeral tab of its own. This one tells of the focused group alone, so
  // its value can change merely because the focus goes to another group.
  return computed(() => getFocusedGroup(layout.get()).ephemeralTabId);
});

export const setTabAsNotEphemeralInjectable = provide(setTabAsNotEphemeralInjectionToken, (di) => {
  const { change } = di.inject(mainViewInjectable);

  // Clears the mark and leaves the tab in its place, so the next ephemeral tab is added instead of
  // replacing this one. The promise is dropped on purpose of the signature: callers can't wait for
  // the change.
  return (tabId) => void change((layout) => makePermanent(layout, tabId));
});

// Older types

const getCreateTab = (id: string, isEphemeral: boolean, token: typeof createTabInjectionToken) =>
  getInjectable({
    id,
    injectionToken: token,
    lifecycle: getKeyedSingletonLifecycle<string>(),
    // The key is the type of the tabs to create, so each type gets its own function.
    instantiate: async (di, type: string) => {
      const { open } = di.inject(mainViewInjectable);
      const getRandomId = di.inject(getRandomIdInjectionToken);

      return async (prepare: (tabId: string) => unknown = noop) => {
        // The id is made up front because prepare needs it before the tab exists.
        const tab = { id: getRandomId(), type };
        // Preparation comes first so that whatever it stores under the id is in place when the tab
        // appears. If it fails, the tab isn't opened and the caller gets the error.
        await prepare(tab.id);
        await open(tab, { isEphemeral });

        return tab.id;
      };
    },
  });

export const createTabInjectable = getCreateTab(
  "create-main-view-tab",
  false,
  createTabInjectionToken,
);

export const createEphemeralTabInjectable = getCreateTab(
  "create-ephemeral-main-view-tab",
  true,
  createEphemeralTabInjectionToken,
);

/**
 * Takes the list and type first and the condition later, and reads the list at each search, so a
 * kept search function sees new tabs. The condition is asked just about tabs of the type. The
 * first match in list order wins, and without one the result is undefined.
 */
const findTabId =
  (tabs: { readonly get: () => readonly MainViewTab[] }, type: string) =>
  (matches: (tabId: string) => boolean) =>
    tabs.get().find((tab) => tab.type === type && matches(tab.id))?.id;

export const findTabIdInjectable = getInjectable({
  id: "find-main-view-tab-id",
  injectionToken: findTabIdInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, type: string) => findTabId(await di.inject(tabsInjectable), type),
});

export const findVisibleTabIdInjectable = getInjectable({
  id: "find-visible-main-view-tab-id",
  injectionToken: findVisibleTabIdInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // A hidden tab of the type isn't found here, though the search above finds it.
  instantiate: async (di, type: string) => findTabId(await di.inject(visibleTabsInjectable), type),
});

// Closing

export const closeTabsInjectable = provide(
  closeTabsInjectionToken,
  (di) => di.inject(mainViewInjectable).close,
);

export const closeTabInjectable = getInjectable({
  id: "close-main-view-tab",
  injectionToken: closeTabInjectionToken,
  instantiate: (di) => {
    // Goes through the closing of several tabs, so a single tab takes the same path as a list of
    // them.
    const close = di.inject(closeTabsInjectable);

    return (tabId) => close([tabId]);
  },
});

export const closeSelectedTabInjectable = provide(closeSelectedTabInjectionToken, (di) => {
  const { selectedTab, close } = di.inject(mainViewInjectable);

  return async () => {
    const tab = selectedTab.get();
    // With nothing selected there is nothing to close, and the promise still resolves.
    await (tab && close([tab.id]));
  };
});

export const closeAllTabsInjectable = getInjectable({
  id: "close-all-main-view-tabs",
  injectionToken: closeAllTabsInjectionToken,
  instantiate: (di) => {
    const { visibleTabs, close } = di.inject(mainViewInjectable);

    // Hidden tabs stay open, because the ids come from the visible list. They are collected first
    // and closed in one call.
    return () => close(visibleTabs.get().map(({ id }) => id));
  },
});

export const closeTabsForKindInjectable = getInjectable({
  id: "close-main-view-tabs-for-kind",
  injectionToken: closeTabsForKindInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, type: string) => {
    const tabs = await di.inject(tabsInjectable);
    const close = di.inject(closeTabsInjectable);

    // The tabs are filtered when the function is called, so tabs opened after the injection are
    // included. If none matches, close receives an empty list.
    return (matches: (tabId: string) => boolean) =>
      close(
        tabs
          .get()
          .filter((tab) => tab.type === type && matches(tab.id))
          .map(({ id }) => id),
      );
  },
});

/**
 * The name comes last, behind the storage key of the tab, so states with different names under one
 * tab are kept apart.
 */
export const getMainViewTabLifespanPersistedInjectable = provide(
  getMainViewTabLifespanPersistedInjectionToken,
  (di) => (tabId, name, localState) =>
    di.inject(getPersistedInjectionToken)([...getStorageKeyOfTab(tabId), name], localState),
);
