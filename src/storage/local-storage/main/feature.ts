/*
 * Registers the main process's part in keeping values until they are written, together with the
 * file access and the graceful close that the registered module injects.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { localStorageFeature } from "../feature.ts";
import * as keepUnwrittenValues from "./keep-unwritten-values.ts";

/** Writes what the application window stores. */
export const localStorageFeatureForMain = getFeature({
  id: "local-storage-for-main",
  register: (di) => registerInjectablesFromModules(di, [keepUnwrittenValues]),
  dependencies: [localStorageFeature, fsMainFeature, withAutoDisposeFeature],
});
