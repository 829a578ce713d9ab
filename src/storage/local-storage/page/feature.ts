/*
 * Brings together the parts that share the loaded values in the application window. Loading fills
 * them before the application loads, lists then read and change them, and a loop started on load
 * writes the changes until the application closes. The dependencies supply the paths, timers, file
 * access and phases of the application that these parts inject.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";
import { localStorageFeature } from "../feature.ts";
import * as createStorageArray from "./create-storage-array.ts";
import * as load from "./load.ts";
import * as storedValues from "./stored-values.ts";
import * as write from "./write.ts";

/** Loads and stores what the application window keeps for its features. */
export const localStorageFeatureForRenderer = getFeature({
  id: "local-storage-for-renderer",
  register: (di) =>
    registerInjectablesFromModules(di, [createStorageArray, load, storedValues, write]),
  dependencies: [
    localStorageFeature,
    appPathsFeature,
    applicationFeature,
    fsWindowFeature,
    timersFeature,
    utilityFeature,
    withAutoDisposeFeature,
  ],
});
