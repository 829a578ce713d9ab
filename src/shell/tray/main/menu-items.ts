/*
 * Contributes the tray menu's fixed entries: one that shows the application window, a separator,
 * and one that asks to quit. Their order numbers, 10, 90 and 100, leave a gap, so an item with 20
 * lands between the first entry and the separator.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { requestQuitOfAppInjectable } from "#core/desktop-operations/main/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { trayMenuItemInjectionToken } from "../contracts.ts";

export const openApplicationTrayMenuItemInjectable = getInjectable({
  id: "open-application-tray-menu-item",
  injectionToken: trayMenuItemInjectionToken,
  instantiate: (di) => ({
    id: "open-application",
    orderNumber: 10,
    label: "Open Ostrel",
    // The opener is injected at the click, not when the menu is built, and its result is dropped.
    click: () => void di.inject(showApplicationWindowInjectionToken)(),
  }),
});

export const separatorBeforeQuitTrayMenuItemInjectable = getInjectable({
  id: "separator-before-quit-tray-menu-item",
  injectionToken: trayMenuItemInjectionToken,
  // The literal `true` is what marks the item as a separator in the union of item types.
  instantiate: () => ({ id: "separator-before-quit", orderNumber: 90, separator: true as const }),
});

export const quitApplicationTrayMenuItemInjectable = getInjectable({
  id: "quit-application-tray-menu-item",
  injectionToken: trayMenuItemInjectionToken,
  instantiate: (di) => ({
    id: "quit-application",
    orderNumber: 100,
    label: "Quit Ostrel",
    click: () => void di.inject(requestQuitOfAppInjectable)(),
  }),
});
