import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistentStorageFeature } from "../feature.ts";
import { getConfigurationFileModel } from "./open-file.ts";
import { startSyncingInjectable } from "./sync.ts";
import { writeConfigurationFileInjectable } from "./write-file.ts";

/** Lets main write the files of configuration stores, for the windows too. */
export const persistentStorageMainFeature = getFeature({
  id: "persistent-storage-main-feature",
  register: (di) =>
    di.register(
      writeConfigurationFileInjectable,
      getConfigurationFileModel,
      startSyncingInjectable,
    ),
  dependencies: [persistentStorageFeature, fsMainFeature, loggerFeature],
});
