/*
 * Tells the dock and the main view about tabs that belong to the one and are shown in the other.
 * The dock can ask whether a tab is open in the main view, focus it there, and have it removed.
 * The main view learns which cluster such a tab belongs to and that it stays in its window.
 */
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import {
  type DockTabProps,
  dockTabsShownElsewhereInjectionToken,
} from "#workspace/dock/contracts.ts";
import {
  clusterIdOfTabInjectionToken,
  mainViewTabHostKind,
} from "#workspace/main-view/contracts.ts";
import {
  focusTabInHostInjectionToken,
  forgetReleasedTabInjectionToken,
  getTabKindId,
  releaseTabInjectionToken,
  tabIsOpenInHostReactiveInjectionToken,
} from "#workspace/tabs/contracts.ts";
import { tabStaysInMainViewInjectionToken } from "#workspace/tabs-in-windows/contracts.ts";
import {
  dockTabKind,
  getClusterIdOfDockTab,
  isDockTabKind,
  toMainViewTabId,
} from "../contracts.ts";

export const dockTabsShownInMainViewInjectable = getInjectable2({
  id: "dock-tabs-shown-in-main-view",
  injectionToken: dockTabsShownElsewhereInjectionToken,
  consumptions: [
    focusTabInHostInjectionToken,
    forgetReleasedTabInjectionToken,
    releaseTabInjectionToken,
    tabIsOpenInHostReactiveInjectionToken,
  ],
  instantiate: (di) => () => {
    const isOpen = di.inject(tabIsOpenInHostReactiveInjectionToken.for(mainViewTabHostKind))();
    const focus = di.inject(focusTabInHostInjectionToken.for(mainViewTabHostKind))();
    const release = di.inject(releaseTabInjectionToken.for(mainViewTabHostKind))();
    const forget = di.inject(forgetReleasedTabInjectionToken.for(mainViewTabHostKind))();
    // The lookup takes the full kind id, scope ids included, whereas `isDockTabKind` compares the
    // parsed kind alone.
    const toMainViewTab = (tab: DockTabProps) => ({
      kind: getTabKindId(dockTabKind, di.scopeIds),
      tabId: toMainViewTabId(tab),
    });

    return {
      // The value is read within the call, so a reactive reader that calls `has` is updated when
      // the tab opens or leaves.
      has: (tab) => isOpen(toMainViewTab(tab)).get(),
      focus: (tab) => focus(toMainViewTab(tab)),
      // The dock has closed the tab by now, so it is released here and not closed, which would ask
      // the dock to close it again through `onTabClose`. Forgetting is for a tab already released,
      // hence the order.
      close: async (tab) => {
        await release(toMainViewTab(tab));
        await forget(toMainViewTab(tab));
      },
    };
  },
});

/** What is behind such a tab, as a shell is behind a terminal, is bound to the window of the dock. */
export const dockTabStaysInMainViewInjectable = getInjectable({
  id: "dock-tab-stays-in-main-view",
  injectionToken: tabStaysInMainViewInjectionToken,
  instantiate:
    () =>
    ({ kind }) =>
      isDockTabKind(kind),
});

export const clusterIdOfDockTabInMainViewInjectable = getInjectable({
  id: "cluster-id-of-dock-tab-in-main-view",
  injectionToken: clusterIdOfTabInjectionToken,
  // A dock tab with the id `["prod","1"]` gives `prod`. Other tabs, such as `pods`, give
  // undefined.
  instantiate: () => getClusterIdOfDockTab,
});
