/*
 * Declares the View, Window and Help menus and the items that the first two start with. An item
 * finds its menu through `parentId`, and order numbers matter only among items with the same
 * parent. Differences between platforms are a matter of visibility: each item is registered
 * everywhere and hidden where it doesn't fit. Actions go to the desktop shell by role, except for
 * the developer tools, which run a callback.
 */
import { toggleDeveloperToolsPanelInjectionToken } from "#core/desktop-operations/contracts.ts";
import { isDevelopmentInjectionToken, isMacInjectable } from "#core/platform/contracts.ts";
import { getMenuItemInjectable } from "../contracts.ts";

// The menus that packages contribute to, with what the desktop shell itself can do.

export const viewMenuItemInjectable = getMenuItemInjectable("view-application-menu-item", () => ({
  kind: "top-level-menu",
  id: "view",
  parentId: "root",
  orderNumber: 40,
  label: "View",
}));

/**
 * The number 45 puts it between View at 40 and Help at 50.
 */
export const windowMenuItemInjectable = getMenuItemInjectable(
  "window-application-menu-item",
  () => ({
    kind: "top-level-menu",
    id: "window",
    parentId: "root",
    orderNumber: 45,
    label: "Window",
  }),
);

/**
 * Nothing here hangs below it, so it stays empty until another feature contributes to "help".
 */
export const helpMenuItemInjectable = getMenuItemInjectable("help-application-menu-item", () => ({
  kind: "top-level-menu",
  id: "help",
  parentId: "root",
  orderNumber: 50,
  label: "Help",
}));

/**
 * Seen only in development, where 70 puts it above the zoom items at 90 to 110.
 */
export const actionForToggleDevToolsMenuItemInjectable = getMenuItemInjectable(
  "application-menu-operation-system-action/toggle-dev-tools",
  (di) => ({
    kind: "clickable-menu-item",
    id: "toggle-dev-tools",
    parentId: "view",
    orderNumber: 70,
    label: "Toggle Dev Tools",
    isVisible: di.inject(isDevelopmentInjectionToken),
    // The function is injected on the click, so building the menu doesn't instantiate it.
    onClick: () => di.inject(toggleDeveloperToolsPanelInjectionToken)(),
  }),
);

/**
 * `CmdOrCtrl` means Command on macOS and Control elsewhere, so one shortcut serves all platforms.
 */
export const actionForZoomResetMenuItemInjectable = getMenuItemInjectable(
  "application-menu-operation-system-action/zoom-reset",
  () => ({
    kind: "os-action-menu-item",
    id: "zoom-reset",
    parentId: "view",
    orderNumber: 90,
    label: "Actual Size",
    actionName: "resetZoom",
    keyboardShortcut: "CmdOrCtrl+0",
  }),
);

/**
 * The key is written as "Plus" because "+" itself joins the keys of a shortcut.
 */
export const actionForZoomInMenuItemInjectable = getMenuItemInjectable(
  "application-menu-operation-system-action/zoom-in",
  () => ({
    kind: "os-action-menu-item",
    id: "zoom-in",
    parentId: "view",
    orderNumber: 100,
    label: "Zoom In",
    actionName: "zoomIn",
    keyboardShortcut: "CmdOrCtrl+Plus",
  }),
);

/**
 * The minus sign has no such second meaning and can stand for itself.
 */
export const actionForZoomOutMenuItemInjectable = getMenuItemInjectable(
  "application-menu-operation-system-action/zoom-out",
  () => ({
    kind: "os-action-menu-item",
    id: "zoom-out",
    parentId: "view",
    orderNumber: 110,
    label: "Zoom Out",
    actionName: "zoomOut",
    keyboardShortcut: "CmdOrCtrl+-",
  }),
);

/**
 * The only item of the Window menu that shows on every platform.
 */
export const minimizeWindowMenuItemInjectable = getMenuItemInjectable(
  "application-menu-operation-system-action/minimize-window",
  () => ({
    kind: "os-action-menu-item",
    id: "minimize-window",
    parentId: "window",
    orderNumber: 10,
    label: "Minimize",
    actionName: "minimize",
    keyboardShortcut: "CmdOrCtrl+M",
  }),
);

/**
 * This zooms the window, not the page as the items under View do, and shows only on macOS.
 */
export const zoomWindowMenuItemInjectable = getMenuItemInjectable(
  "application-menu-operation-system-action/zoom-window",
  (di) => ({
    kind: "os-action-menu-item",
    id: "zoom-window",
    parentId: "window",
    orderNumber: 20,
    label: "Zoom",
    actionName: "zoom",
    isVisible: di.inject(isMacInjectable),
  }),
);

/**
 * `isHidden` takes the same flag that its neighbours give to `isVisible`, so this item shows just
 * where they don't. Being absent on macOS, it can name Ctrl directly.
 */
export const closeWindowMenuItemInjectable = getMenuItemInjectable(
  "application-menu-operation-system-action/close-window-from-window-menu",
  (di) => ({
    kind: "os-action-menu-item",
    id: "close-window-from-window-menu",
    parentId: "window",
    orderNumber: 30,
    label: "Close Window",
    actionName: "close",
    keyboardShortcut: "Shift+Ctrl+W",
    isHidden: di.inject(isMacInjectable),
  }),
);

/**
 * It shares the condition of the item after it, so that no line is left at the end of the menu on
 * other platforms.
 */
export const separatorBeforeBringAllToFrontMenuItemInjectable = getMenuItemInjectable(
  "application-menu-separator/window-before-bring-all-to-front",
  (di) => ({
    kind: "separator",
    id: "window-before-bring-all-to-front",
    parentId: "window",
    orderNumber: 90,
    isVisible: di.inject(isMacInjectable),
  }),
);

/**
 * On macOS the numbers 10, 20, 90 and 100 give Minimize, Zoom, the separator and this item.
 */
export const bringAllToFrontMenuItemInjectable = getMenuItemInjectable(
  "application-menu-operation-system-action/bring-all-to-front",
  (di) => ({
    kind: "os-action-menu-item",
    id: "bring-all-to-front",
    parentId: "window",
    orderNumber: 100,
    label: "Bring All to Front",
    actionName: "front",
    isVisible: di.inject(isMacInjectable),
  }),
);
