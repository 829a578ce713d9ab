/*
 * Describes a clickable item under the menu parent "view" that asks the application window to open
 * the palette.
 */
import { getMenuItemInjectable } from "#shell/application-menu/contracts.ts";
import { tellApplicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import { openCommandPaletteChannel } from "../contracts.ts";

export const openCommandPaletteMenuItemInjectable = getMenuItemInjectable(
  "open-command-palette-menu-item",
  (di) => ({
    kind: "clickable-menu-item",
    id: "open-command-palette",
    parentId: "view",
    orderNumber: 20,
    label: "Command Palette...",
    keyboardShortcut: "CmdOrCtrl+Shift+P",
    // The sender is injected at the click, so describing the item does not need it yet.
    onClick: () => di.inject(tellApplicationWindowInjectionToken)(openCommandPaletteChannel),
  }),
);
