/*
 * Contributes one menu item, and depends on the menu that shows it and on the messaging that
 * carries its click.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { applicationMenuFeature } from "#shell/application-menu/feature.ts";
import { toggleHotbarInjectable } from "./toggle-menu-item.ts";

/** Lets the application menu show and hide the hotbar. */
export const hotbarMainFeature = getFeature({
  id: "hotbar-main",
  register: (di) => di.register(toggleHotbarInjectable),
  dependencies: [applicationMenuFeature, messagingFeature],
});
