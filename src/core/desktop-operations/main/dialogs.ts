/*
 * Shows file dialogs and popups on behalf of the shell's current window, which is looked up anew
 * for each dialog. The two file dialogs can be asked for by windows and can't do without one,
 * while the popups serve the main process and also work when no window is open.
 */
import type { Di } from "#core/container/di.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { showOpenDialog, showSaveDialog } from "#desktop/main/dialogs/file-dialogs.ts";
import {
  openPathPickingDialogInjectionToken,
  showFileSaveDialogInjectionToken,
} from "../contracts.ts";
import { showErrorPopupInjectable, showMessagePopupInjectable } from "./contracts.ts";
import { implement, implementForWindows } from "./implement.ts";

/**
 * The file dialogs call this inside async functions, so the error reaches their callers as a
 * rejected promise.
 */
const getCurrentPage = (di: Di) => {
  const window = di.inject(desktopInjectionToken).windows.current();

  if (!window) {
    throw new Error("There is no window to show a dialog in");
  }

  return window.page;
};

export const openPathPickingDialog = implementForWindows(
  openPathPickingDialogInjectionToken,
  (di) => async (options) => showOpenDialog(getCurrentPage(di), options),
);

export const showFileSaveDialog = implementForWindows(
  showFileSaveDialogInjectionToken,
  (di) => async (options) => showSaveDialog(getCurrentPage(di), options),
);

export const showErrorPopup = implement(
  showErrorPopupInjectable,
  (di) => async (title, content) => {
    await di.inject(desktopInjectionToken).ask({ type: "error", title, message: content });
  },
);

export const showMessagePopup = implement(showMessagePopupInjectable, (di) => async (options) => {
  const { ask, windows } = di.inject(desktopInjectionToken);
  const window = windows.current();
  // With no current window the second argument is undefined. A `type` among the options would
  // replace "info", as they are spread after it.
  await ask({ type: "info", ...options }, window && { window });
});
