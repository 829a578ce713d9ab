/*
 * Holds the state of each dock, keeps it on the disk, and carries out what is done to its tabs.
 * Opening and selecting go through show, closing first through mayClose, and all of them end in
 * change, which applies a pure function of the dock state, stores the result with a second copy of
 * the tabs, and then clears up after the tabs that are gone. Tabs shown elsewhere stay in the
 * state but are left out of the strip.
 */
import { isEqual } from "es-toolkit";
import { computed, observable, runInAction } from "mobx";
import { getPredictableIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { awaitAll } from "#core/utilities/promises/promises.ts";
import {
  getPersistedInjectionToken,
  removeManyPersistedStatesInjectionToken,
  toStorageKeySegment,
} from "#storage/persisted-state/contracts.ts";
import { disposeOfTextModel } from "#ui/components/code-editor/text-models.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import {
  forgetTabInjectionToken,
  isSameTab,
  parseTabKindId,
  type TabToLookUp,
} from "#workspace/tabs/contracts.ts";
import {
  bringDockToFrontInjectionToken,
  type DockTab,
  dockTabHasUnsavedTextInjectionToken,
  dockTabHostKind,
  dockTabOnCloseInjectionToken,
  dockTabOnFocusInjectionToken,
  dockTabsShownElsewhereInjectionToken,
  kindTabOfDockTab,
  olderDockTabTypeOf,
} from "../contracts.ts";
import {
  addTab,
  type DockState,
  emptyDock,
  getAllTabs,
  removeTabs,
  repairDock,
  restoreDock,
  selectTab,
} from "../dock-state.ts";
import { forgetDraftsInjectable } from "./drafts.ts";

/** Begins the keys of what is persisted for a dock, and for each of its tabs. */
export const getStorageKeyOfDock = (dockId: string, tabId?: string): readonly string[] => [
  "dock",
  toStorageKeySegment(dockId),
  ...(tabId === undefined ? [] : ["tab", toStorageKeySegment(tabId)]),
];

/** `tabs.find(isTheDockTab(address))` */
export const isTheDockTab =
  (address: TabToLookUp) =>
  (tab: DockTab): boolean =>
    isSameTab(kindTabOfDockTab(address.tabHostId ?? "", tab), address);

/** The dock's own id of a kind's tab is always the same, so that what is kept by it outlives a release. */
export const toDockTabInjectable = make("to-dock-tab", (di) => {
  const getPredictableId = di.inject(getPredictableIdInjectionToken);

  return ({ kind, tabId }: TabToLookUp): DockTab => {
    // A kind with an older type keeps tabId as the dock's id and has no kindTabId. Any other gets
    // an id derived from kind and tabId, with tabId itself kept beside it.
    const type = olderDockTabTypeOf(kind);

    return type === undefined
      ? { id: getPredictableId("dock-tab", kind, tabId), type: kind, kindTabId: tabId, title: "" }
      : { id: tabId, type, title: "" };
  };
});

/** The tabs of a dock, and the only way to change them: `di.inject(dockInjectable, clusterId)` */
export const dockInjectable = getInjectable({
  id: "dock",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // One instance for each dock id, so whoever injects the same dock shares its state and its focus
  // flag.
  instantiate: (di, dockId) => {
    const removePersisted = di.injectFactory(removeManyPersistedStatesInjectionToken);
    const logError = di.inject(logErrorInjectionToken);
    const getPersisted = di.inject(getPersistedInjectionToken);
    // Holds the released tabs as well as those in the strip. Both boxes are shallow: their values
    // are replaced as a whole, never altered in place.
    const persistedCopy = getPersisted(
      [...getStorageKeyOfDock(dockId), "copy-of-tabs"],
      observable.box<readonly DockTab[]>([], { deep: false }),
    );
    const persisted = getPersisted(
      [...getStorageKeyOfDock(dockId), "tabs"],
      observable.box<DockState>(emptyDock, { deep: false }),
      undefined,
      // Without its tab, nothing leads to what the user has typed there.
      async (box) => {
        // The copy may still be loading, so it is awaited first. The dock made of it has the
        // default height and no selected tab, and tabs that were released are back in the strip.
        const copy = await persistedCopy.promise();
        runInAction(() => box.set(restoreDock(copy.get())));
      },
    );

    const takesFocus = observable.box(false);
    const setTakesFocus = (takes: boolean) => runInAction(() => takesFocus.set(takes));

    // As long as there is no value yet, repairDock gets undefined and answers with an empty dock.
    const state = computed(() => repairDock(persisted.reactive.current()?.get()));

    const findPlaceElsewhere = (tabId: string) =>
      di
        .injectMany(dockTabsShownElsewhereInjectionToken)
        .find((place) => place.has({ dockId, tabId }));

    const tabsInStrip = computed(() =>
      state.get().tabs.filter(({ id }) => !findPlaceElsewhere(id)),
    );

    /** Whoever listens can't keep a tab from being closed. */
    const tell = async (work: () => unknown) => {
      try {
        // Awaited inside the try, so that a rejected promise is logged just like an error thrown
        // at once.
        await work();
      } catch (error) {
        logError("[DOCK]: telling of a change of the tabs failed", error);
      }
    };

    /** Ends all that is kept for a tab that is gone for good. */
    const forget = async (tab: DockTab) => {
      const address = kindTabOfDockTab(dockId, tab);
      const { kind, scopeIds } = parseTabKindId(address.kind);

      // Listeners are told side by side and awaited before the drafts, the text model and the
      // persisted state go, so they run while these are still there.
      await awaitAll([
        tell(() => findPlaceElsewhere(tab.id)?.close({ dockId, tabId: tab.id })),
        ...di
          .injectMany(dockTabOnCloseInjectionToken.for(tab.type))
          .map((onClose) => tell(() => onClose({ dockId, tabId: tab.id }))),
        ...di
          .injectMany(forgetTabInjectionToken.for(dockTabHostKind).for(kind).for(scopeIds))
          .map((forgetTab) => tell(() => forgetTab(address))),
      ]);
      di.inject(forgetDraftsInjectable)({ dockId, tabId: tab.id });
      disposeOfTextModel(tab.id);
      removePersisted(getStorageKeyOfDock(dockId, tab.id))();
    };

    const change = async (update: (dock: DockState) => DockState) => {
      // Waits for both, so that no update starts from the empty dock that stands in during loading
      // and overwrites what was kept.
      const [box, copy] = await Promise.all([persisted.promise(), persistedCopy.promise()]);
      // Read after the wait, with no further await before the box is set. Two changes at the same
      // time therefore build on each other instead of one undoing the other.
      const before = repairDock(box.get());
      const kept = runInAction(() => {
        const after = update(before);
        const tabs = getAllTabs(after);
        box.set(after);

        // Resizing or selecting leaves the tabs equal, so the copy isn't written again for these.
        if (!isEqual(copy.get(), tabs)) {
          copy.set(tabs);
        }

        return tabs;
      });
      // Compares by id over the strip and the released tabs together. From a and b, closing b
      // leaves a, and b is forgotten; releasing b leaves both, and nothing is.
      await awaitAll(
        getAllTabs(before)
          .filter((tab) => !kept.some(({ id }) => id === tab.id))
          .map(forget),
      );
    };

    const findUnsaved = async (tabIds: readonly string[]) => {
      const unsaved: DockTab[] = [];

      for (const tab of state.get().tabs.filter(({ id }) => tabIds.includes(id))) {
        for (const hasUnsavedText of di.injectMany(
          dockTabHasUnsavedTextInjectionToken.for(tab.type),
        )) {
          if (await hasUnsavedText({ dockId, tabId: tab.id })) {
            unsaved.push(tab);
          }
        }
      }

      return unsaved;
    };

    const mayClose = async (tabIds: readonly string[]) => {
      const unsaved = await findUnsaved(tabIds);

      // One question covers all tabs, and a refusal keeps all of them open. Titles A and B are put
      // as "A", "B" in the message.
      return (
        unsaved.length === 0 ||
        di.inject(confirmInjectionToken)({
          message: `What you have typed in "${unsaved.map(({ title }) => title).join('", "')}" isn't saved.`,
          labelOk: "Close without saving",
          // One more key must not lose it.
          okButtonProps: { autoFocus: false },
          cancelButtonProps: { autoFocus: true },
        })
      );
    };

    const show = async (tabId: string, update: (dock: DockState) => DockState) => {
      const placeElsewhere = findPlaceElsewhere(tabId);

      // A tab shown elsewhere is focused in that place; the dock neither changes nor comes to the
      // front.
      if (placeElsewhere) {
        await placeElsewhere.focus({ dockId, tabId });
      } else {
        await change((dock) => {
          // At once with the change: the tab that was in front would take the focus, and the first keys.
          setTakesFocus(true);

          return update(dock);
        });

        // Comes after the change, so the dock that is brought to the front has the right tab
        // selected already.
        for (const bringToFront of di.injectMany(bringDockToFrontInjectionToken)) {
          await tell(() => bringToFront(dockId));
        }
      }
    };

    return {
      isLoaded: persisted.promise,
      state,
      /** All but those that are shown elsewhere. */
      tabsInStrip,
      selectedTab: computed(() => {
        const tabs = tabsInStrip.get();

        // If the selected tab isn't in the strip, the last one there is shown: with b selected but
        // shown elsewhere, a strip of a and c shows c. An empty strip gives undefined.
        return tabs.find(({ id }) => id === state.get().selectedTabId) ?? tabs.at(-1);
      }),
      change,
      forget,
      findUnsaved,
      // Looks among the dock's tabs, including those shown elsewhere, but not among the released
      // ones.
      findTab: (address: TabToLookUp) => state.get().tabs.find(isTheDockTab(address)),
      takesFocus,
      setTakesFocus,

      open: (tab: DockTab) => show(tab.id, (dock) => addTab(dock, tab)),

      close: async (tabIds: readonly string[]) => {
        if (await mayClose(tabIds)) {
          await change((dock) => removeTabs(dock, tabIds));
        }
      },

      select: async (tabId: string) => {
        await show(tabId, (dock) => selectTab(dock, tabId));
        // Looked up after the change, so an id that the dock doesn't have leads to no listener.
        const tab = state.get().tabs.find(({ id }) => id === tabId);

        for (const onFocus of tab
          ? di.injectMany(dockTabOnFocusInjectionToken.for(tab.type))
          : []) {
          await tell(() => onFocus({ dockId, tabId }));
        }
      },
    };
  },
});
