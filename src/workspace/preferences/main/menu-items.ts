/*
 * Declares the File menu and, in it, the entry that opens the preferences tab. The entry finds its
 * place by `parentId`, which has to equal the `id` of the menu.
 */
import { getMenuItemInjectable } from "#shell/application-menu/contracts.ts";
import { showTabInjectionToken } from "#workspace/tab-requests/contracts.ts";
import { preferencesTabType } from "../contracts.ts";

export const fileMenuItemInjectable = getMenuItemInjectable("file-application-menu-item", () => ({
  kind: "top-level-menu",
  id: "file",
  parentId: "root",
  orderNumber: 10,
  label: "File",
}));

/**
 * `onClick` is injected for the type of the tab.
 */
export const preferencesMenuItemInjectable = getMenuItemInjectable(
  "preferences-menu-item",
  (di) => ({
    kind: "clickable-menu-item",
    id: "open-preferences",
    parentId: "file",
    orderNumber: 10,
    label: "Preferences",
    keyboardShortcut: "CmdOrCtrl+,",
    onClick: di.inject(showTabInjectionToken, preferencesTabType),
  }),
);
