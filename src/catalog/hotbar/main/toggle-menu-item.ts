/*
 * Adds a clickable item under "view" in the application menu. It keeps no state: a click sends
 * hotbarToggleChannel to the application window.
 */
import { getMenuItemInjectable } from "#shell/application-menu/contracts.ts";
import { tellApplicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import { hotbarToggleChannel } from "../contracts.ts";

export const toggleHotbarInjectable = getMenuItemInjectable("toggle-hotbar", (di) => ({
  kind: "clickable-menu-item",
  id: "toggle-hotbar",
  parentId: "view",
  orderNumber: 10,
  label: "Toggle Hotbar",
  onClick: () => di.inject(tellApplicationWindowInjectionToken)(hotbarToggleChannel),
}));
