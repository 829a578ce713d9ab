import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { createPersistentStorage } from "./create-persistent-storage.ts";
import { persistentStorageMigrations } from "./migrations.ts";
import { readContentInjectable } from "./read-content.ts";
import { testUtilRunnableInjectable } from "./substitutes.ts";

/** Keeps models in files. Each process adds its own part: main writes, windows follow. */
export const persistentStorageFeature = getFeature({
  id: "persistent-storage-feature",
  register: (di) =>
    di.register(
      createPersistentStorage,
      persistentStorageMigrations,
      readContentInjectable,
      testUtilRunnableInjectable,
    ),
  dependencies: [
    fsFeature,
    appPathsFeature,
    utilityFeature,
    loggerFeature,
    messagingFeature,
    withAutoDisposeFeature,
  ],
});
