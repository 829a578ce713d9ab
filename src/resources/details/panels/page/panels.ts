/*
 * Keeps which panel is open beside which tab, in one observable map that showing, closing, moving
 * between windows and closing a tab all work on. Presenting and closing look up the tab in front
 * and go through `set`, which changes the map first and then tells the listeners. Taking a panel
 * along and forgetting it change the map directly, so no listener hears of these.
 */
import { observable, runInAction } from "mobx";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { takeSessionTexts } from "#core/utilities/page/session-texts.ts";
import {
  onTabCloseInjectionToken,
  selectedTabIdForSiblingsInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { textsForOtherWindowInjectionToken } from "#workspace/tabs-in-windows/contracts.ts";
import {
  closeDetailsPanelInjectionToken,
  detailsPanelsInjectionToken,
  onDetailsPanelChangeInjectionToken,
  type PresentedDetailsPanel,
  presentDetailsPanelInjectionToken,
} from "../contracts.ts";

const beginningOfKeys = "details panel ";

/**
 * Panels are held by reference and not made observable inside, so they can be compared by identity
 * and are replaced as a whole.
 */
export const detailsPanelsByTabInjectable = make("details-panels-by-tab", () =>
  observable.map<string, PresentedDetailsPanel>({}, { deep: false }),
);

/** What the user has open beside a tab, and may be typing in, goes with the tab from window to window. */
export const detailsPanelForOtherWindowInjectable = getInjectable({
  id: "details-panel-for-other-window",
  injectionToken: textsForOtherWindowInjectionToken,
  // No panel is written as "null", which tells the other window to remove its own. The params have
  // to survive JSON: functions, for example, would be lost.
  instantiate: (di) => (tabId) => ({
    [`${beginningOfKeys}${tabId}`]: JSON.stringify(
      di.inject(detailsPanelsByTabInjectable).get(tabId) ?? null,
    ),
  }),
});

/** Has a tab that came from another window show what it showed there. */
export const takeDetailsPanelAlongInjectable = make("take-details-panel-along", (di) => {
  const panels = di.inject(detailsPanelsByTabInjectable);

  return (tabId: string) =>
    runInAction(() => {
      // Without texts for this tab the loop does nothing and the present panel stays, so this may
      // be called on each mount.
      for (const text of Object.values(takeSessionTexts(`${beginningOfKeys}${tabId}`))) {
        const panel: PresentedDetailsPanel | null = JSON.parse(text);

        if (panel) {
          panels.set(tabId, panel);
        } else {
          panels.delete(tabId);
        }
      }
    });
});

export const detailsPanelsInjectable = provide(detailsPanelsInjectionToken, (di) => {
  const panels = di.inject(detailsPanelsByTabInjectable);

  return {
    get: (tabId: string) => panels.get(tabId),
    set: async (tabId: string, now: PresentedDetailsPanel | undefined) => {
      const before = panels.get(tabId);

      // Compares identity: an equal but new object is a change and is told, while closing a closed
      // panel is not.
      if (now === before) {
        return;
      }

      runInAction(() => (now ? panels.set(tabId, now) : panels.delete(tabId)));

      // The map has already changed here. If a listener rejects, so does `set`, but the panel
      // stays as it was set.
      await Promise.all(
        di
          .injectMany(onDetailsPanelChangeInjectionToken)
          .map((tell) => tell({ tabId, before, now })),
      );
    },
  };
});

export const forgetDetailsPanelOnTabCloseInjectable = getInjectable({
  id: "forget-details-panel-on-tab-close",
  injectionToken: onTabCloseInjectionToken,
  instantiate:
    (di) =>
    ({ id }) =>
      runInAction(() => di.inject(detailsPanelsByTabInjectable).delete(id)),
});

export const presentDetailsPanelInjectable = provide(
  presentDetailsPanelInjectionToken,
  (di) => async (panel) => {
    // Finding the tab may take a while, so the panel goes to the tab that this resolves to. With
    // no tab, presenting throws, whereas closing does nothing.
    const tabId = await di.inject(selectedTabIdForSiblingsInjectionToken)();

    if (tabId === undefined) {
      throw new Error("Tried to show a details panel, but no tab is in front.");
    }

    await di.inject(detailsPanelsInjectable).set(tabId, panel);
  },
);

export const closeDetailsPanelInjectable = provide(
  closeDetailsPanelInjectionToken,
  (di) => async () => {
    const tabId = await di.inject(selectedTabIdForSiblingsInjectionToken)();

    if (tabId !== undefined) {
      await di.inject(detailsPanelsInjectable).set(tabId, undefined);
    }
  },
);
