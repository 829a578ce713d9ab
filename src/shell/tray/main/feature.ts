import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { electronWindowMainFeature } from "#shell/windows/main/feature.ts";
import * as menuItems from "./menu-items.ts";
import * as tray from "./tray.ts";

/** Shows an icon in the system's tray, with a menu that the features of the main process contribute to. */
export const trayMainFeature = getFeature({
  id: "tray-main",
  register: (di) => registerInjectablesFromModules(di, [menuItems, tray]),
  dependencies: [applicationFeature, electronMainFeature, electronWindowMainFeature, loggerFeature],
});
