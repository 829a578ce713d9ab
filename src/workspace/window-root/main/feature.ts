import { getFeature } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { applicationMenuFeature } from "#shell/application-menu/feature.ts";
import { moveToNextPartMenuItemInjectable } from "./menu-item.ts";

/** Shows in the application menu how the keyboard leads through the application window. */
export const rootLayoutMainFeature = getFeature({
  id: "root-layout-main",
  register: (di) => di.register(moveToNextPartMenuItemInjectable),
  dependencies: [applicationMenuFeature, messagingFeature],
});
