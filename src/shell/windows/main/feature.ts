/*
 * Groups the injectables of the main process's windows into three features that an application can
 * register. The first opens and places windows, the second answers the buttons drawn in pages, and
 * the third handles crashed or hanging pages. Recovery names the first feature as its dependency,
 * since it works on the windows opened there, while the controls need only messaging, the desktop
 * and the utilities.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { environmentVariablesFeature, varsFeature } from "#core/platform/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { showApplicationWindowInjectable } from "../contracts.ts";
import * as applicationWindow from "./application-window.ts";
import * as completePage from "./complete-page.ts";
import * as connectedDisplays from "./connected-displays.ts";
import * as controls from "./controls.ts";
import * as keptPlaces from "./kept-places.ts";
import * as openShellWindow from "./open-shell-window.ts";
import * as ostrelWindow from "./ostrel-window.ts";
import * as pagesHost from "./pages-host.ts";
import * as placeWindow from "./place-window.ts";
import * as recovery from "./recovery.ts";
import * as substitutes from "./substitutes.ts";
import * as tellApplicationWindow from "./tell-application-window.ts";
import * as troubles from "./troubles.ts";

/** Opens the application's windows, and with them the application for its user. */
export const electronWindowMainFeature = getFeature({
  id: "electron-window-main",
  // The injectable that shows the application window comes from the shared contracts rather than
  // from one of the modules below, so it is registered by itself. The others are found through
  // their module's namespace import: a new module with injectables has to be imported as a whole
  // and added to the list, or the container won't know them.
  register: (di) => {
    di.register(showApplicationWindowInjectable);
    registerInjectablesFromModules(di, [
      applicationWindow,
      completePage,
      connectedDisplays,
      keptPlaces,
      openShellWindow,
      ostrelWindow,
      pagesHost,
      placeWindow,
      substitutes,
      tellApplicationWindow,
      troubles,
    ]);
  },
  dependencies: [
    applicationFeature,
    appPathsFeature,
    electronMainFeature,
    environmentVariablesFeature,
    fsFeature,
    loggerFeature,
    messagingFeature,
    tellingTelemetryFeature,
    utilityFeature,
    varsFeature,
    withAutoDisposeFeature,
  ],
});

/** Carries out the buttons that windows draw for themselves. */
export const windowControlsMainFeature = getFeature({
  id: "window-controls-main",
  // Kept out of the feature above, so windows can be opened without these two channels being
  // listened to.
  register: (di) => registerInjectablesFromModules(di, [controls]),
  dependencies: [messagingFeature, electronMainFeature, utilityFeature],
});

/** Brings back windows whose page has crashed, and asks the user about those that hang. */
export const windowRecoveryFeature = getFeature({
  id: "window-recovery",
  // The module is listed here and not in the main window feature, so an application that leaves
  // this feature out opens windows without recovery.
  register: (di) => registerInjectablesFromModules(di, [recovery]),
  dependencies: [electronWindowMainFeature],
});
