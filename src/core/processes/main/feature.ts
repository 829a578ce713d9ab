/*
 * Puts together what main adds to the shared application lifecycle: waiting for the shell,
 * answering windows, telling of a failed start and closing on quit. The injectables come from the
 * modules listed here, so a new module has no effect until it is in that list. start-or-tell.ts
 * lies one directory up because the page registers it as well.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { runManyFeature } from "#core/run-many/feature.ts";
import * as startOrTell from "../start-or-tell.ts";
import * as closeOnQuit from "./close-on-quit.ts";
import * as startMainProcess from "./start-main-process.ts";
import * as startOnceShellIsReady from "./start-once-shell-is-ready.ts";
import * as substitutes from "./substitutes.ts";
import * as tellPlatformFacts from "./tell-platform-facts.ts";
import * as tellWindowsWhenLoaded from "./tell-windows-when-loaded.ts";

/** Lets main start with the desktop shell, and close as the user quits. */
export const applicationFeatureForElectronMain = getFeature({
  id: "application-for-electron-main",
  register: (di) =>
    registerInjectablesFromModules(di, [
      closeOnQuit,
      startMainProcess,
      startOnceShellIsReady,
      substitutes,
      tellPlatformFacts,
      tellWindowsWhenLoaded,
      startOrTell,
    ]),
  dependencies: [applicationFeature, runManyFeature],
});
