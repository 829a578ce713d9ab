import { comparer, computed, type IComputedValue, observable, runInAction } from "mobx";
import { getPredictableIdInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { awaitAll } from "#core/utilities/promises/promises.ts";
import {
  getPersistedInjectionToken,
  removeManyPersistedStatesInjectionToken,
} from "#storage/persisted-state/contracts.ts";
import { returnInHistoryWhileInjectionToken } from "#workspace/navigation/history/contracts.ts";
import {
  divertTabOpeningsInjectionToken,
  forgetTabInjectionToken,
  isSameTab,
  parseTabKindId,
  type TabToLookUp,
} from "#workspace/tabs/contracts.ts";
import {
  kindIdOfOlderTabType,
  type MainViewTab,
  mainViewTabHostKind,
  olderTabTypeOf,
  onSelectedTabChangeInjectionToken,
  onTabCloseInjectionToken,
  tabVisibilityScopeInjectionToken,
} from "../contracts.ts";
import {
  addTab,
  emptyLayout,
  findGroupOf,
  getFocusedGroup,
  type KeptTab,
  removeTabs,
  repairLayout,
  selectTab,
  type TabLayout,
} from "../tab-layout.ts";

export const persistedTabLayoutInjectable = make("persisted-tab-layout", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["main-view", "tabs"],
    observable.box<TabLayout>(emptyLayout, { deep: false }),
  ),
);

/** Begins the keys of what is persisted for a tab. */
export const getStorageKeyOfTab = (tabId: string) => ["main-view-tab", tabId] as const;

export const toTabToLookUp = ({ id, type, kindTabId }: KeptTab): TabToLookUp =>
  kindTabId === undefined
    ? { kind: kindIdOfOlderTabType(type), tabId: id }
    : { kind: type, tabId: kindTabId };

/** The main view's own id of a tab is always the same, so that what is kept by it outlives a release. */
export const toKeptTabInjectable = make("to-kept-main-view-tab", (di) => {
  const getPredictableId = di.inject(getPredictableIdInjectionToken);

  return ({ kind, tabId }: TabToLookUp): KeptTab => {
    const type = olderTabTypeOf(kind);

    return type === undefined
      ? { id: getPredictableId("main-view-tab", kind, tabId), type: kind, kindTabId: tabId }
      : { id: tabId, type };
  };
});

/** The open tabs of the main view, and the only way to change them. */
export const mainViewInjectable = make("main-view", (di) => {
  const persisted = di.inject(persistedTabLayoutInjectable);
  const logError = di.inject(logErrorInjectionToken);
  const removePersisted = di.injectFactory(removeManyPersistedStatesInjectionToken);
  const returnInHistoryWhile = di.inject(returnInHistoryWhileInjectionToken);
  const visibilityScopes = di.inject(computedInjectManyInjectionToken)(
    tabVisibilityScopeInjectionToken,
  );

  const toKeptTab = di.inject(toKeptTabInjectable);

  /** In a window that shows one tab, this takes what would come to the strip. */
  const getDiversion = () =>
    di.injectMany(divertTabOpeningsInjectionToken.for(mainViewTabHostKind))[0]?.();

  // Another version may have kept them in another form, and without tabs there is no window.
  const layout = computed(() => repairLayout(persisted.reactive.current()?.get() ?? emptyLayout));

  const tabsOfStrips: IComputedValue<readonly MainViewTab[]> = computed(
    () =>
      layout
        .get()
        .groups.flatMap((group) =>
          group.tabs.map((tab, orderNumber) => ({ ...tab, groupId: group.id, orderNumber })),
        ),
    { equals: comparer.structural },
  );

  const isHidden = (tab: MainViewTab) =>
    visibilityScopes.get().some((scope) => scope.isHidden(tab));

  /** The one tab of a window that shows one. */
  const getDivertedTabs = (): readonly MainViewTab[] | undefined => {
    const diversion = getDiversion();
    const shown = diversion?.shownTab.get();

    return diversion && (shown ? [{ ...toKeptTab(shown), groupId: "", orderNumber: 0 }] : []);
  };

  const tabs = computed(() => getDivertedTabs() ?? tabsOfStrips.get());
  const visibleTabs = computed(
    () => getDivertedTabs() ?? tabsOfStrips.get().filter((tab) => !isHidden(tab)),
  );

  const selectedTab: IComputedValue<MainViewTab | undefined> = computed(
    () => {
      const diverted = getDivertedTabs();
      const { selectedTabId } = getFocusedGroup(layout.get());

      return diverted ? diverted[0] : visibleTabs.get().find(({ id }) => id === selectedTabId);
    },
    { equals: comparer.structural },
  );

  /** Whoever listens can't keep a tab from being selected or closed. */
  const tell = async (listeners: readonly (() => unknown)[]) => {
    await awaitAll(
      listeners.map(async (listener) => {
        try {
          await listener();
        } catch (error) {
          logError("[MAIN-VIEW]: telling of a change of the tabs failed", error);
        }
      }),
    );
  };

  const tellOfSelection = async (tabId: string) => {
    const listeners = await awaitAll(di.injectMany(onSelectedTabChangeInjectionToken));
    await tell(listeners.map((listener) => () => listener(tabId)));
  };

  /** Ends all that is kept for a tab that is gone for good. */
  const forget = async (tab: KeptTab) => {
    const { kind, scopeIds } = parseTabKindId(tab.type);
    const forgetTabs =
      tab.kindTabId === undefined
        ? []
        : di.injectMany(forgetTabInjectionToken.for(mainViewTabHostKind).for(kind).for(scopeIds));

    await tell([
      ...di
        .injectMany(onTabCloseInjectionToken)
        .map((onTabClose) => () => onTabClose({ groupId: "", orderNumber: 0, ...tab })),
      ...forgetTabs.map((forgetTab) => () => forgetTab(toTabToLookUp(tab))),
    ]);
    removePersisted(getStorageKeyOfTab(tab.id))();
  };

  /** Changes the tabs in one go, and tells of it. Resolves once all who listen are done. */
  const change = async (
    update: (layout: TabLayout) => TabLayout,
    { isRelease = false }: { readonly isRelease?: boolean } = {},
  ) => {
    const state = await persisted.promise();
    const tabsBefore = tabsOfStrips.get();
    const inFrontBefore = selectedTab.get()?.id;
    runInAction(() => state.set(update(repairLayout(state.get()))));

    const remaining = new Set(tabsOfStrips.get().map(({ id }) => id));
    const closed = tabsBefore.filter(({ id }) => !remaining.has(id));

    if (!isRelease) {
      await awaitAll(closed.map(forget));
    }

    const inFront = selectedTab.get()?.id;

    if (inFront !== undefined && inFront !== inFrontBefore) {
      const hasReplaced = inFrontBefore !== undefined && !remaining.has(inFrontBefore);
      const hasOpened = !tabsBefore.some(({ id }) => id === inFront);

      // The user closed a tab, and didn't ask for the one that is in front then.
      await (hasReplaced && !hasOpened
        ? returnInHistoryWhile(() => tellOfSelection(inFront))
        : tellOfSelection(inFront));
    }
  };

  const findTab = (address: TabToLookUp) =>
    tabs.get().find((tab) => isSameTab(toTabToLookUp(tab), address));

  return {
    isLoaded: persisted.promise,
    hasLoaded: persisted.isInitialized,
    layout,
    tabs,
    visibleTabs,
    selectedTab,
    isHidden,
    findTab,
    forget,
    change,

    /** Puts a tab into the strip unless it is there, and selects it. */
    open: async (
      tab: KeptTab,
      options: { readonly groupId?: string | undefined; readonly isEphemeral?: boolean } = {},
    ) => {
      const diversion = getDiversion();

      await (diversion
        ? diversion.showOpenedTab(toTabToLookUp(tab))
        : change((current) =>
            findGroupOf(current, tab.id)
              ? selectTab(current, tab.id)
              : addTab(current, tab, options),
          ));
    },

    select: async (tabId: string) => {
      await persisted.promise();
      const diversion = getDiversion();
      const tab = tabsOfStrips.get().find(({ id }) => id === tabId);

      if (diversion && tab) {
        await diversion.showCopyOfTab(toTabToLookUp(tab));
      } else if (tab) {
        await change((current) => selectTab(current, tabId));
      }
    },

    close: (tabIds: readonly string[]) => change((current) => removeTabs(current, tabIds)),
  };
});
