/*
 * Turns a dock, looked up by its string id, into separate values and functions that other code
 * injects one at a time. The factories that need the dock wait until it is loaded, then hand out
 * either a computed over its shared `state` or a function that calls its `open`, `select`,
 * `change` or `close`. Bulk closing first picks tabs from the current state and passes their ids
 * to `close`. The input and other data of a tab are persisted apart from that state, under keys
 * made by `getStorageKeyOfDock`, so destroying a dock has to empty the one and remove the other.
 */
import { computed, observable, runInAction } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import {
  getPersistedInjectionToken,
  removeManyPersistedStatesInjectionToken,
} from "#storage/persisted-state/contracts.ts";
import {
  closeAllTabsInjectionToken,
  closeOtherTabsInjectionToken,
  closeSpecificTabInjectionToken,
  closeTabInjectionToken,
  closeTabsForKindInjectionToken,
  closeTabsToRightInjectionToken,
  clusterScopedDockIdInjectionToken,
  createTabInjectionToken,
  type DockTab,
  type DockTabProps,
  destroyDockInjectionToken,
  dockTabLifecycle,
  getDockViewLifespanPersistedInjectionToken,
  getDockViewTabLifespanPersistedInjectionToken,
  getTabInputInjectionToken,
  getUnsavedTabsInjectionToken,
  hasTabsInjectionToken,
  isOpenInjectionToken,
  onDockViewDestroyInjectionToken,
  openTabForInputInjectionToken,
  pushTabInjectionToken,
  renameTabInjectionToken,
  selectedTabIdInjectionToken,
  selectTabByIdInjectionToken,
  setIsOpenInjectionToken,
  tabsInjectionToken,
} from "../contracts.ts";
import { emptyDock, renameTab } from "../dock-state.ts";
import { dockInjectable, getStorageKeyOfDock } from "./docks.ts";

// What others do with docks and their tabs by the dock's own ids

const lifecycle = getKeyedSingletonLifecycle<string>();

/**
 * Waits for `isLoaded` before it gives the dock away, so that nothing here reads or changes a dock
 * that is still loading. A rejection while loading passes on to whoever awaits the injected
 * member.
 */
const getLoadedDock = async (di: Di, dockId: string) => {
  const dock = di.inject(dockInjectable, dockId);
  await dock.isLoaded();

  return dock;
};

/**
 * A cluster's dock has the cluster's own id, so either can be used as the key of the other
 * injectables here.
 */
export const clusterScopedDockIdInjectable = getInjectable({
  id: "cluster-scoped-dock-id",
  injectionToken: clusterScopedDockIdInjectionToken,
  lifecycle,
  instantiate: async (_di, clusterId: string) => clusterId,
});

export const dockTabsInjectable = getInjectable({
  id: "dock-tabs",
  injectionToken: tabsInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { state } = await getLoadedDock(di, dockId);

    // The promise gives one computed, not a list: observers follow later changes of the state
    // through it and need not inject again.
    return computed(() => state.get().tabs);
  },
});

export const dockHasTabsInjectable = getInjectable({
  id: "dock-has-tabs",
  injectionToken: hasTabsInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { state } = await getLoadedDock(di, dockId);

    return computed(() => state.get().tabs.length > 0);
  },
});

export const selectedDockTabIdInjectable = getInjectable({
  id: "selected-dock-tab-id",
  injectionToken: selectedTabIdInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { state } = await getLoadedDock(di, dockId);

    // Read from the same state as the tabs, so a change that touches both is seen through either
    // computed.
    return computed(() => state.get().selectedTabId);
  },
});

export const selectDockTabByIdInjectable = getInjectable({
  id: "select-dock-tab-by-id",
  injectionToken: selectTabByIdInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { select } = await getLoadedDock(di, dockId);

    // `void` drops what `select` returns, so a caller can't wait for the selection to be done.
    return (tabId: string) => void select(tabId);
  },
});

export const dockIsOpenInjectable = getInjectable({
  id: "dock-is-open",
  injectionToken: isOpenInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { state } = await getLoadedDock(di, dockId);

    return computed(() => state.get().isOpen);
  },
});

export const setDockIsOpenInjectable = getInjectable({
  id: "set-dock-is-open",
  injectionToken: setIsOpenInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { change } = await getLoadedDock(di, dockId);

    // `change` is given a function from the old dock to the new one. The spread carries over the
    // tabs and the selected id, so closing the panel loses neither.
    return (isOpen: boolean) => void change((dock) => ({ ...dock, isOpen }));
  },
});

// Older types

export const pushDockTabInjectable = getInjectable({
  id: "push-dock-tab",
  injectionToken: pushTabInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { open } = await getLoadedDock(di, dockId);

    return (tab: DockTab) => void open(tab);
  },
});

export const createDockTabInjectable = getInjectable({
  id: "create-dock-tab",
  injectionToken: createTabInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { open } = await getLoadedDock(di, dockId);
    const getRandomId = di.inject(getRandomIdInjectionToken);

    // The id is made here and returned at once, without waiting for `open`, so the caller can use
    // it as a key straight away. It comes after the spread and thus wins over an id that `tab`
    // might carry at run time.
    return (tab: Pick<DockTab, "type" | "title">) => {
      const id = getRandomId();
      void open({ ...tab, id });

      return id;
    };
  },
});

/**
 * The input is persisted under the name "input" among the data of its tab. `Input` is only what
 * the caller claims: nothing checks a stored value against it. With `deep: false` the box holds
 * the input as it is, without making its contents observable.
 */
export const getTabInputInjectable = provide(
  getTabInputInjectionToken,
  (di) =>
    <Input>(tab: DockTabProps) =>
      di.inject(getDockViewTabLifespanPersistedInjectionToken)(
        tab,
        "input",
        observable.box<Input | undefined>(undefined, { deep: false }),
      ),
);

export const openTabForInputInjectable = getInjectable({
  id: "open-dock-tab-for-input",
  injectionToken: openTabForInputInjectionToken,
  lifecycle,
  // The input is split off here: it goes into the tab's own storage, while the dock gets just the
  // rest of the properties and the id.
  instantiate:
    (di, dockId: string) =>
    async ({ input, ...tab }) => {
      // The id has to exist before the tab does, because the input is stored under it. Each call
      // asks for another one, so two calls with the same input open two tabs.
      const tabId = di.inject(getRandomIdInjectionToken)();
      const kept = await di.inject(getTabInputInjectionToken)<object>({ dockId, tabId }).promise();
      // The input is set before the tab is pushed. In the other order, a view that appears with
      // the tab could look for its input and find `undefined`.
      runInAction(() => kept.set(input));
      // Injecting by the dock's id waits until the dock is loaded. The pushing itself is not
      // waited for, so the returned ids may arrive before it is finished.
      (await di.inject(pushTabInjectionToken, dockId))({ ...tab, id: tabId });

      return { dockId, tabId };
    },
});

export const renameDockTabInjectable = getInjectable({
  id: "rename-dock-tab",
  injectionToken: renameTabInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { change } = await getLoadedDock(di, dockId);

    // `renameTab` works out the new dock from the one that `change` passes in, so the renaming
    // builds on the state at that time and not on one read earlier.
    return (tabId: string, title: string) => void change((dock) => renameTab(dock, tabId, title));
  },
});

// Closing

export const closeDockTabInjectable = getInjectable({
  id: "close-dock-tab",
  injectionToken: closeTabInjectionToken,
  lifecycle,
  instantiate: async (di, dockId: string) => {
    const { close } = await getLoadedDock(di, dockId);

    // Unlike selecting or renaming, this returns what `close` returns, so callers can wait for the
    // outcome.
    return (tabId: string) => close([tabId]);
  },
});

export const closeSpecificDockTabInjectable = getInjectable({
  id: "close-specific-dock-tab",
  injectionToken: closeSpecificTabInjectionToken,
  lifecycle: dockTabLifecycle,
  // The key is the pair of dock and tab, hence the other lifecycle. The resulting function needs
  // no arguments and can be handed directly to something that belongs to a single tab.
  instantiate: async (di, { dockId, tabId }) => {
    const { close } = await getLoadedDock(di, dockId);

    return () => close([tabId]);
  },
});

/** Closes those tabs of a dock that are chosen when it is called. */
const getClosing = <Arguments extends readonly unknown[]>(
  di: Di,
  dockId: string,
  choose: (tabs: readonly DockTab[], ...args: Arguments) => readonly DockTab[],
) =>
  getLoadedDock(di, dockId).then(
    ({ state, close }) =>
      (...args: Arguments) =>
        close(choose(state.get().tabs, ...args).map(({ id }) => id)),
  );

export const closeOtherDockTabsInjectable = getInjectable({
  id: "close-other-dock-tabs",
  injectionToken: closeOtherTabsInjectionToken,
  lifecycle,
  // With the tabs a, b and c and the id b, a and c are chosen and go to `close` in one call.
  instantiate: (di, dockId: string) =>
    getClosing(di, dockId, (tabs, tabId: string) => tabs.filter(({ id }) => id !== tabId)),
});

export const closeDockTabsToRightInjectable = getInjectable({
  id: "close-dock-tabs-to-right",
  injectionToken: closeTabsToRightInjectionToken,
  lifecycle,
  // With the tabs a, b, c and d and the id b, the index is 1, so `slice(2)` chooses c and d. For
  // the last tab the slice is empty, and `close` gets an empty list.
  instantiate: (di, dockId: string) =>
    getClosing(di, dockId, (tabs, tabId: string) =>
      tabs.slice(tabs.findIndex(({ id }) => id === tabId) + 1),
    ),
});

export const closeAllDockTabsInjectable = getInjectable({
  id: "close-all-dock-tabs",
  injectionToken: closeAllTabsInjectionToken,
  lifecycle,
  instantiate: (di, dockId: string) => getClosing(di, dockId, (tabs) => tabs),
});

export const closeDockTabsForKindInjectable = getInjectable({
  id: "close-dock-tabs-for-kind",
  injectionToken: closeTabsForKindInjectionToken,
  lifecycle,
  // A tab must have the type and also satisfy `matches`. The type is tested first, so `matches` is
  // asked only about ids of tabs of that type and may rely on their kind of input.
  instantiate: (di, dockId: string) =>
    getClosing(di, dockId, (tabs, type: string, matches: (tabId: string) => boolean) =>
      tabs.filter((tab) => tab.type === type && matches(tab.id)),
    ),
});

export const getUnsavedDockTabsInjectable = getInjectable({
  id: "get-unsaved-dock-tabs",
  injectionToken: getUnsavedTabsInjectionToken,
  lifecycle,
  // The dock is fetched when the function is called, not when it is injected, so the factory
  // itself is synchronous. The current ids go to `findUnsaved`, and just the titles of the tabs it
  // gives back are returned.
  instantiate: (di, dockId) => async () => {
    const { state, findUnsaved } = await getLoadedDock(di, dockId);
    const unsaved = await findUnsaved(state.get().tabs.map(({ id }) => id));

    return unsaved.map(({ title }) => title);
  },
});

// What goes with a dock or a tab

export const getDockViewTabLifespanPersistedInjectable = provide(
  getDockViewTabLifespanPersistedInjectionToken,
  (di) =>
    ({ dockId, tabId }, name, localState) =>
      di.inject(getPersistedInjectionToken)(
        [...getStorageKeyOfDock(dockId, tabId), name],
        localState,
      ),
);

export const getDockViewLifespanPersistedInjectable = provide(
  getDockViewLifespanPersistedInjectionToken,
  (di) => (dockId, name, localState) =>
    di.inject(getPersistedInjectionToken)(
      [...getStorageKeyOfDock(dockId), "data", name],
      localState,
    ),
);

export const destroyDockInjectable = getInjectable({
  id: "destroy-dock",
  injectionToken: destroyDockInjectionToken,
  lifecycle,
  instantiate: (di, dockId) => async () => {
    // The cluster has gone, and with it all that its tabs are about.
    const { change } = await getLoadedDock(di, dockId);
    // This is awaited so that the dock is already empty when the handlers run, and so that what
    // the change may store is there to be removed at the end.
    await change(() => emptyDock);

    // The handlers get the dock's id one after another, and what they return is not waited for.
    // One that throws ends the loop, and the removal below does not happen then.
    for (const onDestroy of di.injectMany(onDockViewDestroyInjectionToken)) {
      onDestroy(dockId);
    }

    // The key is made without a tab's id, so it stands for the dock as a whole, including the data
    // kept by `getDockViewLifespanPersistedInjectable`.
    di.inject(removeManyPersistedStatesInjectionToken, getStorageKeyOfDock(dockId))();
  },
});
