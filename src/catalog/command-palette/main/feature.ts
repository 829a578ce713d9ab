/*
 * Contributes only the menu item; a click on it sends a message to the application window, and the
 * palette is shown there.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { applicationMenuFeature } from "#shell/application-menu/feature.ts";
import { openCommandPaletteMenuItemInjectable } from "./menu-item.ts";

/** Opens the command palette from the application menu. */
export const commandPaletteMainFeature = getFeature({
  id: "command-palette-main",
  register: (di) => di.register(openCommandPaletteMenuItemInjectable),
  dependencies: [applicationMenuFeature, messagingFeature],
});
