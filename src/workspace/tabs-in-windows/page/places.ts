/*
 * Remembers which tab window belongs to which opener: the opener's key leads to the id of our
 * window, in a persisted map once it is open and in a passing one while it opens. Opening a place
 * uses that window again if it is still open, and otherwise checks the place's kind and opens a
 * new one through openTabWindow. Looking up a window reads both maps, so it has an answer from the
 * moment an id is chosen.
 */
import { computed, observable, runInAction } from "mobx";
import { getInjectable2, make, provide } from "#core/container/injectable.ts";
import { getSubWindowKey, type SubWindow, toSubWindowRef } from "#shell/sub-windows/contracts.ts";
import { getSubWindowKindId } from "#shell/sub-windows/kinds/contracts.ts";
import {
  canOpenPlacesInSubWindowsInjectionToken,
  canOpenPlacesInSubWindowsReactiveInjectionToken,
  openPlaceInSubWindowInjectionToken,
  subWindowShowingPlaceInjectionToken,
} from "#shell/sub-windows/kinds/places/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { navigationTargetInjectionToken } from "#workspace/navigation/contracts.ts";
import { tabWindowKind } from "../contracts.ts";
import { openTabWindowInjectable } from "./open-windows.ts";
import { tabWindow } from "./tab-window.tsx";

// Extensions open places under names of their own, and reach our windows by these.

const getKeyOfOpener = (window: SubWindow) => getSubWindowKey(toSubWindowRef(window));

export const tabWindowOfIdInjectable = getInjectable2({
  id: "tab-window-of-id",
  instantiate: (di) => (id: string) => ({
    kind: getSubWindowKindId(tabWindowKind, di.scopeIds),
    id,
  }),
});

export const windowsOfPlacesInjectable = make("windows-of-places", (di) => ({
  /** The ids of our windows, by the keys of their openers. */
  persisted: di.inject(getPersistedInjectionToken)(
    ["tabs-in-windows", "places"],
    observable.map<string, string>({}, { deep: false }),
  ),
  /** The same for those that are just being opened. */
  opening: observable.map<string, string>(),
}));

export const openPlaceInSubWindowInjectable = provide(
  openPlaceInSubWindowInjectionToken,
  (di) => async (opener, place, options) => {
    const { persisted, opening } = di.inject(windowsOfPlacesInjectable);
    const key = getKeyOfOpener(opener);
    const windows = await persisted.promise();
    const openId = windows.get(key);

    // The map may still hold the id of a window that has since closed, so the id alone proves
    // nothing.
    if (openId !== undefined && (await di.inject(tabWindow.isSubWindowOpen)(openId))) {
      const { placement } = options;
      await di.inject(tabWindow.openSubWindow)({ id: openId, params: undefined, placement });

      return;
    }

    const [target] = di.injectMany(navigationTargetInjectionToken.for(place.kind));

    // Both checks come before a new window is opened, so a kind that can't be shown here leaves no
    // window and no entry behind.
    if (!target) {
      throw new Error(`Ostrel knows no place of kind "${place.kind}".`);
    }

    if (target.window === "application") {
      throw new Error(`A place of kind "${place.kind}" is shown only in the application window.`);
    }

    try {
      const id = await di.inject(openTabWindowInjectable)(
        { place },
        { ...options, onWindowChosen: (chosen) => runInAction(() => opening.set(key, chosen)) },
      );
      // Set before the finally block clears opening, so that a reader of both maps finds no gap
      // between them.
      runInAction(() => windows.set(key, id));
    } finally {
      runInAction(() => opening.delete(key));
    }
  },
);

export const subWindowShowingPlaceInjectable = provide(
  subWindowShowingPlaceInjectionToken,
  (di) => async (opener) => {
    const { persisted, opening } = di.inject(windowsOfPlacesInjectable);
    const windows = await persisted.promise();
    const key = getKeyOfOpener(opener);

    return computed(() => {
      // The window being opened comes first, since the persisted id may be of one that has closed:
      // with "w1" persisted and "w2" opening this gives "w2".
      const id = opening.get(key) ?? windows.get(key);

      return id === undefined ? undefined : di.inject(tabWindowOfIdInjectable, id);
    });
  },
);

export const canOpenPlacesInSubWindowsInjectable = provide(
  canOpenPlacesInSubWindowsInjectionToken,
  () => async () => true,
);

export const canOpenPlacesInSubWindowsReactiveInjectable = provide(
  canOpenPlacesInSubWindowsReactiveInjectionToken,
  () => computed(() => true),
);
