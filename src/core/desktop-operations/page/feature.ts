import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { electronFeature } from "../feature.ts";
import * as askingMain from "./asking-main.ts";
import * as clipboard from "./clipboard.ts";
import * as pathForFile from "./path-for-file.ts";
import * as reloadWindow from "./reload-window.ts";
import * as substitutes from "./substitutes.ts";

/** Gives a window its own share of the desktop, and the rest through main. */
export const electronRendererFeature = getFeature({
  id: "electron-renderer",
  register: (di) =>
    registerInjectablesFromModules(di, [
      askingMain,
      clipboard,
      pathForFile,
      reloadWindow,
      substitutes,
    ]),
  dependencies: [electronFeature, messagingFeature],
});
