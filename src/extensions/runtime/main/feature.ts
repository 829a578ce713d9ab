/*
 * Registers the main process's side of four modules, whose implementations belong to functions
 * declared in the modules of the same names one folder up. That is why the shared feature is among
 * the dependencies, next to those for files, shared functions and messages to windows.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { windowMessagingMainFeature } from "#shell/window-messaging/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { extensionRuntimeFeature } from "../feature.ts";
import * as activityJournal from "./activity-journal.ts";
import * as extensionCode from "./extension-code.ts";
import * as reloading from "./reloading.ts";
import * as watching from "./watching.ts";

/** Reads and watches extensions for the windows that run them. */
export const extensionRuntimeMainFeature = getFeature({
  id: "extension-runtime-main",
  register: (di) =>
    registerInjectablesFromModules(di, [activityJournal, extensionCode, reloading, watching]),
  dependencies: [
    extensionRuntimeFeature,
    fsMainFeature,
    sharedFunctionsMainFeature,
    windowMessagingMainFeature,
  ],
});
