import { computed } from "mobx";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import {
  createBusyTabs,
  focusTabInHostInjectionToken,
  forgetReleasedTabInjectionToken,
  presentTabInjectionToken,
  releaseTabInjectionToken,
  selectedTabInjectionToken,
  showTabIsBusyInjectionToken,
  type TabToLookUp,
  tabIsOpenInHostInjectionToken,
  tabIsOpenInHostReactiveInjectionToken,
} from "#workspace/tabs/contracts.ts";
import { dockTabHostKind, kindTabOfDockTab } from "../contracts.ts";
import { getAllTabs, releaseTab, removeReleasedTab } from "../dock-state.ts";
import { dockInjectable, toDockTabInjectable } from "./docks.ts";

// Docks as hosts of tabs

const getDock = (di: Di, { tabHostId }: TabToLookUp) =>
  di.inject(dockInjectable, expectDefined(tabHostId, "A tab of a dock needs the id of a cluster"));

export const presentTabInDockInjectable = getInjectable({
  id: "present-tab-in-dock",
  injectionToken: presentTabInjectionToken.for(dockTabHostKind),
  instantiate: (di) => (tab) => {
    const { title = "" } = (tab.input ?? {}) as { readonly title?: string };

    // The title comes last, so it replaces one that the converted tab may have. Without a title in
    // the input it is an empty text.
    return getDock(di, tab).open({ ...di.inject(toDockTabInjectable)(tab), title });
  },
});

export const tabIsOpenInDockInjectable = getInjectable({
  id: "tab-is-open-in-dock",
  injectionToken: tabIsOpenInHostInjectionToken.for(dockTabHostKind),
  instantiate: (di) => async (tab) => {
    const dock = getDock(di, tab);
    // Without the wait, a tab that is yet to be loaded would count as closed.
    await dock.isLoaded();

    return dock.findTab(tab) !== undefined;
  },
});

export const tabIsOpenInDockReactiveInjectable = getInjectable({
  id: "tab-is-open-in-dock-reactive",
  injectionToken: tabIsOpenInHostReactiveInjectionToken.for(dockTabHostKind),
  instantiate: (di) => (tab) => {
    const dock = getDock(di, tab);

    // A computed has to answer at once, so this one does not wait for loading. It may say false at
    // first, and is worked out again as the tabs of the dock change.
    return computed(() => dock.findTab(tab) !== undefined);
  },
});

export const focusTabInDockInjectable = getInjectable({
  id: "focus-tab-in-dock",
  injectionToken: focusTabInHostInjectionToken.for(dockTabHostKind),
  instantiate: (di) => (tab) => getDock(di, tab).select(di.inject(toDockTabInjectable)(tab).id),
});

export const releaseTabOfDockInjectable = getInjectable({
  id: "release-tab-of-dock",
  injectionToken: releaseTabInjectionToken.for(dockTabHostKind),
  instantiate: (di) => (tab) =>
    getDock(di, tab).change((dock) => releaseTab(dock, di.inject(toDockTabInjectable)(tab).id)),
});

export const forgetReleasedTabOfDockInjectable = getInjectable({
  id: "forget-released-tab-of-dock",
  injectionToken: forgetReleasedTabInjectionToken.for(dockTabHostKind),
  instantiate: (di) => async (tab) => {
    const { state, change, forget } = getDock(di, tab);
    // Both branches below need this form: the state is searched by its id, and `forget` takes the
    // whole tab.
    const dockTab = di.inject(toDockTabInjectable)(tab);

    // One that was diverted as it opened was never the dock's.
    await (getAllTabs(state.get()).some(({ id }) => id === dockTab.id)
      ? change((dock) => removeReleasedTab(dock, dockTab.id))
      : forget(dockTab));
  },
});

export const selectedTabOfDockInjectable = getInjectable({
  id: "selected-tab-of-dock",
  injectionToken: selectedTabInjectionToken.for(dockTabHostKind),
  lifecycle: getKeyedSingletonLifecycle<string | undefined>(),
  instantiate: (di, tabHostId) => {
    const dockId = expectDefined(tabHostId);
    const { selectedTab } = di.inject(dockInjectable, dockId);

    // Converted inside the computed, so observers get the tab as it is known outside the dock, or
    // undefined while none is selected.
    return computed(() => {
      const tab = selectedTab.get();

      return tab && kindTabOfDockTab(dockId, tab);
    });
  },
});

/**
 * An injectable of its own, so that other code can reach the collection that the function below
 * adds to.
 */
export const busyTabsOfDocksInjectable = make("busy-tabs-of-docks", createBusyTabs);

export const showTabOfDockIsBusyInjectable = getInjectable({
  id: "show-tab-of-dock-is-busy",
  injectionToken: showTabIsBusyInjectionToken.for(dockTabHostKind),
  instantiate: (di) => di.inject(busyTabsOfDocksInjectable).add,
});
