/*
 * Bundles what a window does on its own with the features it depends on. The modules are passed
 * whole, so an injectable exported from one of them needs no entry here, while a new module has to
 * be added to the list.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { sharedFunctionsWindowFeature } from "#core/shared-functions/page/feature.ts";
import { electronFeature } from "../feature.ts";
import * as clipboard from "./clipboard.ts";
import * as pathForFile from "./path-for-file.ts";
import * as reloadWindow from "./reload-window.ts";
import * as substitutes from "./substitutes.ts";

/** Gives a window its own share of the desktop, and the rest through main. */
export const electronRendererFeature = getFeature({
  id: "electron-renderer",
  register: (di) =>
    registerInjectablesFromModules(di, [clipboard, pathForFile, reloadWindow, substitutes]),
  dependencies: [sharedFunctionsWindowFeature, electronFeature, messagingFeature],
});
