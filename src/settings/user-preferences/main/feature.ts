/*
 * Registers what main alone does with the preferences. The three injectables hang on different
 * tokens and so take their turn at different moments: the move of the older file comes before the
 * first read, the migration of kubeconfigs works on the opened file, and the login item is synced
 * once the storage is initialized. The shared feature among the dependencies brings the storage
 * and the boxes they work with.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { persistentStorageMainFeature } from "#storage/configuration-stores/main/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { userPreferencesFeature } from "../feature.ts";
import { migrateSyncedKubeconfigsInjectable } from "./migrate-synced-kubeconfigs.ts";
import { setupSyncOpenAtLoginWithOsInjectable } from "./open-at-login.ts";
import { userPreferencesStorageFileNameMigrationInjectable } from "./prepare-file.ts";

/** Lets main take over the preferences of older versions, and start the application at login. */
export const userPreferencesMainFeature = getFeature({
  id: "user-preferences-main-feature",
  register: (di) =>
    di.register(
      userPreferencesStorageFileNameMigrationInjectable,
      migrateSyncedKubeconfigsInjectable,
      setupSyncOpenAtLoginWithOsInjectable,
    ),
  dependencies: [
    fsFeature,
    userPreferencesFeature,
    persistentStorageMainFeature,
    applicationFeature,
    electronMainFeature,
    appPathsFeature,
    utilityFeature,
  ],
});
