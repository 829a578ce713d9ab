import {
  getGlobalOverride,
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
} from "#core/container/substitutes.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { createServices } from "#desktop/connection/services.ts";
import type { Desktop } from "#desktop/main/start-desktop.ts";
import { createNamedFolders } from "#desktop/main/system/named-folders.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import {
  bringApplicationToFrontInjectionToken,
  openLinkInBrowserInjectionToken,
  openPathPickingDialogInjectionToken,
  showFileSaveDialogInjectionToken,
} from "../contracts.ts";
import { namedFoldersInjectable } from "./before-start.ts";
import {
  getCommandLineSwitchInjectable,
  getCurrentLocaleInjectable,
  onOpenUrlInjectable,
  onPowerResumeInjectable,
  setApplicationMenuInjectable,
  setAsDefaultProtocolClientInjectable,
  setLoginItemSettingsInjectable,
  shouldStartHiddenInjectable,
  whenReadyInjectable,
} from "./contracts.ts";
import { desktopInjectable } from "./start-shell.ts";

/** The desktop shell while no window is open. */
const getDesktopWithoutWindows = () =>
  ({
    origin: "https://ostrel.localhost",
    services: createServices<DesktopWindow>(),
    windows: {
      // The cast at the end hides from the type checker what this object lacks. `ask` and
      // `quitForUser` are not there, so a test that gets as far as a popup or a request to quit
      // needs an override of its own.
      all: () => [],
      // Code that needs a window, such as the real file dialogs, throws on this, while code that
      // treats it as optional goes on.
      current: () => undefined,
      displays: async () => [],
      // Listeners are never called, but callers still get a function with which to stop listening.
      on: () => noop,
    },
    surroundings: { isDark: () => true, on: () => noop },
    isEnding: () => false,
  }) as unknown as Desktop;

/**
 * In each override the outer function makes the operation and the next one is the operation. For
 * `onOpenUrl`, `() => () => () => {}` thus reads: make it, take a listener, return what stops it.
 * The one for `whenReady` resolves without injecting the start of the shell, so the desktop cell
 * stays empty, which does no harm as the desktop is overridden too.
 */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(desktopInjectable, getDesktopWithoutWindows),
    getGlobalOverride(whenReadyInjectable, () => async () => {}),
    getGlobalOverride(namedFoldersInjectable, () =>
      createNamedFolders("Ostrel", { HOME: "/home/some-user" }),
    ),
    getGlobalOverride(getCommandLineSwitchInjectable, () => () => ""),
    getGlobalOverride(shouldStartHiddenInjectable, () => () => false),
    getGlobalOverride(getCurrentLocaleInjectable, () => () => "en-US"),
    getGlobalOverride(openLinkInBrowserInjectionToken, () => async () => {}),
    getGlobalOverride(bringApplicationToFrontInjectionToken, () => () => {}),
    getGlobalOverride(setApplicationMenuInjectable, () => () => {}),
    getGlobalOverride(setAsDefaultProtocolClientInjectable, () => async () => true),
    getGlobalOverride(setLoginItemSettingsInjectable, () => async () => {}),
    getGlobalOverride(onOpenUrlInjectable, () => () => () => {}),
    getGlobalOverride(onPowerResumeInjectable, () => () => () => {}),
    getGlobalOverrideForFunction(openPathPickingDialogInjectionToken),
    getGlobalOverrideForFunction(showFileSaveDialogInjectionToken),
  ],
});
