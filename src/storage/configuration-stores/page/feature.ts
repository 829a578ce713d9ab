import { getFeature } from "#core/container/features/feature.ts";
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";
import { persistentStorageFeature } from "../feature.ts";
import { getConfigurationFileModel } from "./open-file.ts";
import { testUtilRunnableInjectable } from "./substitutes.ts";
import {
  flushesInjectable,
  handOverBeforeUnloadInjectable,
  startSyncingInjectable,
} from "./sync.ts";

/** Lets a window follow the configuration stores of main, and hand its changes over. */
export const persistentStorageRendererFeature = getFeature({
  id: "persistent-storage-renderer-feature",
  register: (di) =>
    di.register(
      getConfigurationFileModel,
      startSyncingInjectable,
      flushesInjectable,
      handOverBeforeUnloadInjectable,
      testUtilRunnableInjectable,
    ),
  dependencies: [persistentStorageFeature, fsWindowFeature],
});
