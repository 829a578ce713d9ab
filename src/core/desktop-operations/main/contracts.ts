import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { Peer } from "#desktop/connection/peer.ts";
import type { MenuTemplate, MessageBoxOptions } from "#desktop/contracts.ts";
import type { FolderName } from "#desktop/main/system/named-folders.ts";
import type { Start } from "#desktop/main/system/single-instance.ts";
import type { TrayIcon, TrayIconOptions } from "#desktop/main/tray/tray-icon.ts";
import {
  closeApplicationRequest,
  openLinkInBrowserInjectionToken,
  showFileSaveDialogInjectionToken,
} from "../contracts.ts";

// The shell's operations one by one, so that what needs one can be tried out without the shell.

/** Starts the desktop shell in the folders set so far. Every call gives the same promise. */
export const whenReadyInjectable = getServiceInjectionToken<() => Promise<void>>("when-ready");

// Before the shell is ready

/** An empty text when the switch is absent. */
export const getCommandLineSwitchInjectable =
  getServiceInjectionToken<(name: string) => string>("get-command-line-switch");

export const hasCommandLineSwitchInjectable =
  getServiceInjectionToken<(name: string) => boolean>("has-command-line-switch");

/** An empty text when this system has no such folder. */
export const getNamedAppPathInjectable =
  getServiceInjectionToken<(name: FolderName) => string>("get-named-app-path");
export const setNamedAppPathInjectable =
  getServiceInjectionToken<(name: FolderName, path: string) => void>("set-named-app-path");

/** The folder that the application itself lies in. */
export const getPathToApplicationInjectable =
  getServiceInjectionToken<() => string>("get-path-to-application");

/** "en-US" */
export const getCurrentLocaleInjectable =
  getServiceInjectionToken<() => string>("get-current-locale");

/** Whether no window is to be shown at first, as when the system starts the application at login. */
export const shouldStartHiddenInjectable =
  getServiceInjectionToken<() => boolean>("should-start-hidden");

// The user's desktop

/** Brings the window that the user was in last to the front. */
export const focusApplicationInjectable =
  getServiceInjectionToken<() => Promise<void>>("focus-application");

/** Settles when the user has closed it. */
export const showErrorPopupInjectable =
  getServiceInjectionToken<(title: string, content: string) => Promise<void>>("show-error-popup");
export const showMessagePopupInjectable =
  getServiceInjectionToken<
    (options: Pick<MessageBoxOptions, "title" | "message" | "detail">) => Promise<void>
  >("show-message-popup");

export const operatingSystemThemeStateInjectable = getServiceInjectionToken<
  IComputedValue<"dark" | "light">
>("operating-system-theme-state");

/** Makes this the menu of all windows, whose shortcuts work in each of them. */
export const setApplicationMenuInjectable =
  getServiceInjectionToken<(template: MenuTemplate) => void>("set-application-menu");

export const clearApplicationMenuInjectable =
  getServiceInjectionToken<() => void>("clear-application-menu");

/** Gives the function that changes the icon's menu, and the one that removes it. */
export const showTrayIconInjectable =
  getServiceInjectionToken<(options: TrayIconOptions) => TrayIcon>("show-tray-icon");

/** Starts the application at login with these arguments, or no longer. */
export const setLoginItemSettingsInjectable =
  getServiceInjectionToken<
    (settings: { readonly openAtLogin: boolean; readonly args: readonly string[] }) => Promise<void>
  >("set-login-item-settings");

/** Makes the application the one that opens addresses of a scheme. Answers whether it now is. */
export const setAsDefaultProtocolClientInjectable = getServiceInjectionToken<
  (scheme: string) => Promise<boolean>
>("set-as-default-protocol-client");

// What happens. Each gives the function that stops listening.

/** Told of the addresses of its scheme that the application is to open, the one it was started with included. */
export const onOpenUrlInjectable =
  getServiceInjectionToken<(listener: (url: string) => void) => Disposer>("on-open-url");

/** The user has started the application while it runs. The second process has ended since. */
export const onSecondApplicationInstanceInjectable = getServiceInjectionToken<
  (listener: (start: Start) => void) => Disposer
>("on-second-application-instance");

export const onPowerResumeInjectable =
  getServiceInjectionToken<(listener: () => void) => Disposer>("on-power-resume");

/** The last window has closed. The application may go on without one. */
export const onWindowAllClosedInjectable =
  getServiceInjectionToken<(listener: () => void) => Disposer>("on-window-all-closed");

// What windows ask for as well, by the names that it has in main

export const openLinkInBrowserInjectable = openLinkInBrowserInjectionToken;
export const showFileSaveDialogInjectable = showFileSaveDialogInjectionToken;

// The end

/** The user quits. Nobody waits for what is done then: see `onQuitOfBackEndInjectionToken`. */
export const onWillQuitInjectable =
  getServiceInjectionToken<(listener: () => void) => Disposer>("on-will-quit");

/** Closes all windows, then the application, which cuts the promise off. It settles when the user stays. */
export const requestQuitOfAppInjectable =
  getServiceInjectionToken<() => Promise<void>>("request-quit-of-app");

/** Ends the process as failed, at once: nothing is closed. */
export const forceAppExitInjectable = getServiceInjectionToken<() => void>("force-app-exit");

const longestWaitForPages = 5_000;

/**
 * Lets pages finish what they have under way, all at once, before their windows close. To be waited for,
 * and on quit before the runnables of `onQuitOfBackEndInjectionToken`, since main writes for them:
 *
 *     await closeApplicationsOfPages([window.page]);
 *     await window.close();
 */
export const closeApplicationsOfPages = async (
  pages: readonly Pick<Peer, "request">[],
): Promise<void> => {
  const finished = pages.map((page) => page.request(closeApplicationRequest));
  await waitAtMost(longestWaitForPages, Promise.allSettled(finished));
};
