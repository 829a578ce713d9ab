/*
 * Registers the File menu and its Preferences entry, together with the features for the
 * application menu, the windows and the requests for tabs that the entry builds on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationMenuFeature } from "#shell/application-menu/feature.ts";
import { electronWindowMainFeature } from "#shell/windows/main/feature.ts";
import { mainViewKludgeMainFeature } from "#workspace/tab-requests/main/feature.ts";
import * as menuItems from "./menu-items.ts";

/** Opens the preferences from the application menu. */
export const preferencesMainFeature = getFeature({
  id: "preferences-main",
  register: (di) => registerInjectablesFromModules(di, [menuItems]),
  dependencies: [applicationMenuFeature, electronWindowMainFeature, mainViewKludgeMainFeature],
});
