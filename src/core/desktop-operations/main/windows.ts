/*
 * Carries out in main the desktop work that concerns windows, the application menu and the
 * system's theme. Each implementation takes the desktop from the container and works through its
 * windows, menu or surroundings. Some build on others through their tokens: bringing the
 * application to the front runs the focusing one, and clearing the menu sets an empty template.
 */
import { computed, observable, runInAction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import {
  bringApplicationToFrontInjectionToken,
  releaseMemoryOfPagesInjectionToken,
  toggleDeveloperToolsPanelInjectionToken,
} from "../contracts.ts";
import {
  clearApplicationMenuInjectable,
  focusApplicationInjectable,
  onWindowAllClosedInjectable,
  operatingSystemThemeStateInjectable,
  setApplicationMenuInjectable,
} from "./contracts.ts";
import { implement, implementForWindows } from "./implement.ts";

export const focusApplication = implement(focusApplicationInjectable, (di) => async () => {
  // Without a current window this does nothing and still resolves.
  await di.inject(desktopInjectionToken).windows.current()?.focus();
});

export const bringApplicationToFront = implementForWindows(
  bringApplicationToFrontInjectionToken,
  (di) =>
    di.inject(withOrphanPromiseForInjectionToken)("bring-application-to-front")(
      di.inject(focusApplicationInjectable),
    ),
);

export const toggleDeveloperToolsPanel = implementForWindows(
  toggleDeveloperToolsPanelInjectionToken,
  (di) =>
    di.inject(withOrphanPromiseForInjectionToken)("toggle-developer-tools-panel")(() =>
      di.inject(desktopInjectionToken).windows.current()?.runRole("toggleDevTools"),
    ),
);

export const releaseMemoryOfPages = implementForWindows(releaseMemoryOfPagesInjectionToken, (di) =>
  di.inject(withOrphanPromiseForInjectionToken)("release-memory-of-pages")(async () => {
    const windows = di.inject(desktopInjectionToken).windows.all();
    // `command` is called apart from its window, so it can't depend on `this`. The commands run
    // side by side, and the first to fail rejects the whole without halting the others.
    await Promise.all(windows.map(({ command }) => command("HeapProfiler.collectGarbage")));
  }),
);

export const setApplicationMenu = implement(
  setApplicationMenuInjectable,
  (di) => (template) => di.inject(desktopInjectionToken).menu.set(template),
);

export const clearApplicationMenu = implement(
  clearApplicationMenuInjectable,
  (di) => () => di.inject(setApplicationMenuInjectable)([]),
);

export const onWindowAllClosed = implement(onWindowAllClosedInjectable, (di) => (listener) => {
  const { windows } = di.inject(desktopInjectionToken);
  const listening = new AbortController();

  const follow = (window: DesktopWindow) =>
    window.on("close", () => {
      // Holds whether the closing window is still listed or already gone, as `every` is true for
      // an empty list. With windows A and B, closing A finds B and stays quiet; closing B then
      // calls the listener.
      if (!listening.signal.aborted && windows.all().every((other) => other === window)) {
        listener();
      }
    });

  // Follows the windows that are open now; the line below adds those that open later.
  windows.all().forEach(follow);
  const stop = windows.on("opened", follow);

  return () => {
    // `stop` ends only the following of new windows. Close handlers already attached stay, and the
    // aborted signal silences them.
    listening.abort();
    stop();
  };
});

export const operatingSystemThemeState = getInjectable({
  id: "operating-system-theme-state",
  injectionToken: operatingSystemThemeStateInjectable,
  instantiate: (di) => {
    const { surroundings } = di.inject(desktopInjectionToken);
    // Starts from the present value, so the theme is known before the first change event.
    const isDark = observable.box(surroundings.isDark());
    surroundings.on("isDark", (value) => runInAction(() => isDark.set(value)));

    return computed(() => (isDark.get() ? "dark" : "light"));
  },
});
