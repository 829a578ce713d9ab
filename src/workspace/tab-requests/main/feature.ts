import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { applicationMenuFeature } from "#shell/application-menu/feature.ts";
import * as menuItems from "./menu-items.ts";
import * as requests from "./requests.ts";

/** Lets the main process show tabs of the application window, as its menu does. */
export const mainViewKludgeMainFeature = getFeature({
  id: "main-view-kludge-main-feature",
  register: (di) => registerInjectablesFromModules(di, [menuItems, requests]),
  dependencies: [applicationMenuFeature, messagingFeature],
});
