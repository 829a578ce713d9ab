/*
 * Registers the modules that keep the application current, and names the features they build on.
 * The updater holds the state and does the fetching, and the operations hand its parts out under
 * tokens. The staying-current module drives the regular looks and the news, while the tray item
 * shows the same state and lets the user start a look.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { runManyFeature } from "#core/run-many/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { trayMainFeature } from "#shell/tray/main/feature.ts";
import { electronWindowMainFeature } from "#shell/windows/main/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { updatesFeature } from "../feature.ts";
import * as operations from "./operations.ts";
import * as stayingCurrent from "./staying-current.ts";
import * as substitutes from "./substitutes.ts";
import * as trayItem from "./tray-item.ts";
import * as updater from "./updater.ts";

/** Keeps a packaged application current, and tells of it in the tray. */
export const updatesMainFeature = getFeature({
  id: "updates-main",
  // Whole module namespaces are handed over, so the injectables they export needn't be named here
  // one by one. Reading a feed and unpacking an archive are plain functions that the updater
  // imports directly, which is why their modules are not in the list.
  register: (di) =>
    registerInjectablesFromModules(di, [
      operations,
      stayingCurrent,
      substitutes,
      trayItem,
      updater,
    ]),
  dependencies: [
    applicationFeature,
    computedChannelFeature,
    electronMainFeature,
    electronWindowMainFeature,
    environmentVariablesFeature,
    fetchMainFeature,
    loggerFeature,
    persistedStateFeature,
    runManyFeature,
    trayMainFeature,
    updatesFeature,
    userPreferencesFeature,
    utilityFeature,
  ],
});
