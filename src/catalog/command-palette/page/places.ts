/*
 * Gives the palette two groups of entries: the tabs that are open in the main view, read from the
 * page itself, and the visible pages of the preferences. Both are collected when getEntries is
 * called. The computed around them reads nothing observable, so a tab that is opened later is
 * missing until the entries are asked for again.
 */
import { startCase } from "es-toolkit";
import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { selectTabByIdInjectionToken } from "#workspace/main-view/contracts.ts";
import {
  preferenceNavigationItemInjectionToken,
  showPreferencesInjectionToken,
} from "#workspace/preferences/contracts.ts";
import { paletteSourceInjectionToken } from "../contracts.ts";

/** As their strips have them, since any component may stand in the header of a tab. */
export const openTabsInPaletteInjectable = getInjectable({
  id: "open-tabs-in-command-palette",
  injectionToken: paletteSourceInjectionToken,
  instantiate: (di) => ({
    orderNumber: 30,
    getEntries: () => {
      const tabs = [...document.querySelectorAll<HTMLElement>("[data-main-view-tab-test]")];
      const entries = tabs.map(({ textContent, dataset: { mainViewTabTest: id = "" } }) => ({
        id: `tab:${id}`,
        title: `Tab: ${textContent}`,
        isView: true,
        // Returns the promise of the selection, which the palette awaits before it focuses the
        // view for the second time.
        run: async () => (await di.inject(selectTabByIdInjectionToken))(id),
      }));

      return computed(() => entries);
    },
  }),
});

export const preferencePagesInPaletteInjectable = getInjectable({
  id: "preference-pages-in-command-palette",
  injectionToken: paletteSourceInjectionToken,
  instantiate: (di) => ({
    orderNumber: 50,
    getEntries: () => {
      const pages = di
        .injectMany(preferenceNavigationItemInjectionToken)
        .filter((page) => isVisible(page));
      // A page without a label is named after its path: "keyboard-shortcuts" would become
      // "Preferences: Keyboard Shortcuts".
      const entries = pages.map((page) => ({
        id: `preferences:${page.pathId}`,
        title: `Preferences: ${"label" in page ? page.label : startCase(page.pathId)}`,
        aliases: ["settings"],
        isView: true,
        run: () => di.inject(showPreferencesInjectionToken)(page.pathId),
      }));

      return computed(() => entries);
    },
  }),
});
