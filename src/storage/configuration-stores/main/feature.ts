import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { persistentStorageFeature } from "../feature.ts";

/** Lets main write the files of configuration stores, for the windows too. */
export const persistentStorageMainFeature = getFeature({
  id: "persistent-storage-main-feature",
  register: () => {},
  dependencies: [persistentStorageFeature, loggerFeature],
});
