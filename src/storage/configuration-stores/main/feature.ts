/*
 * Adds main's part to the shared storage feature: opening and migrating files, writing them, and
 * syncing with the windows. The shared feature is a dependency because its code asks for tokens
 * that the modules here implement.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { fileProblemsMainFeature } from "#storage/file-problems/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistentStorageFeature } from "../feature.ts";
import * as openFile from "./open-file.ts";
import * as sync from "./sync.ts";
import * as writeFile from "./write-file.ts";

/** Lets main write the files of configuration stores, for the windows too. */
export const persistentStorageMainFeature = getFeature({
  id: "persistent-storage-main-feature",
  register: (di) => registerInjectablesFromModules(di, [openFile, sync, writeFile]),
  dependencies: [fileProblemsMainFeature, persistentStorageFeature, fsMainFeature, loggerFeature],
});
