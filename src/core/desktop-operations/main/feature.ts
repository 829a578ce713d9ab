/*
 * Gathers the modules that carry out the desktop operations into one feature, along with the
 * features it depends on. Registering it starts no shell: that waits until the start of the shell
 * is injected.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { runManyFeature } from "#core/run-many/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { electronFeature } from "../feature.ts";
import * as beforeStart from "./before-start.ts";
import * as dialogs from "./dialogs.ts";
import * as end from "./end.ts";
import * as links from "./links.ts";
import * as mayClose from "./may-close.ts";
import * as restart from "./restart.ts";
import * as startShell from "./start-shell.ts";
import * as starts from "./starts.ts";
import * as substitutes from "./substitutes.ts";
import * as system from "./system.ts";
import * as windows from "./windows.ts";

/** Lets the main process start, use and end the desktop shell. */
export const electronMainFeature = getFeature({
  id: "electron-main",
  // The modules come as namespace objects, so an injectable must be exported to be found here, and
  // a new module must be both imported above and added to this list. Some modules export plain
  // helpers as well, such as `isAddress` in starts.ts.
  register: (di) =>
    registerInjectablesFromModules(di, [
      beforeStart,
      dialogs,
      end,
      links,
      mayClose,
      restart,
      startShell,
      starts,
      substitutes,
      system,
      windows,
    ]),
  dependencies: [
    sharedFunctionsMainFeature,
    electronFeature,
    messagingFeature,
    runManyFeature,
    utilityFeature,
    varsFeature,
  ],
});
