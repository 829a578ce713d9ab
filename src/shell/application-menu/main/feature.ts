import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronFeature } from "#core/desktop-operations/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { applicationMenuFeature } from "../feature.ts";
import * as applicationMenu from "./application-menu.ts";
import * as menuItems from "./menu-items.ts";
import * as menuTemplate from "./menu-template.ts";
import * as menuTree from "./menu-tree.ts";

/** Keeps the application menu as the features of the main process contribute to it. */
export const applicationMenuMainFeature = getFeature({
  id: "application-menu-main",
  register: (di) => registerInjectablesFromModules(di, [applicationMenu, menuTemplate, menuTree]),
  dependencies: [loggerFeature, applicationFeature, applicationMenuFeature],
});

/** The menus that every package contributes to, with what the desktop shell itself can do. */
export const someMenuItemsKludgeFeature = getFeature({
  id: "some-menu-items-kludge",
  register: (di) => registerInjectablesFromModules(di, [menuItems]),
  dependencies: [applicationMenuFeature, electronFeature, varsFeature],
});
