import { getFeature } from "#core/container/features/feature.ts";
import { persistentStorageFeature } from "../feature.ts";

/** Lets a window follow the configuration stores of main, and hand its changes over. */
export const persistentStorageRendererFeature = getFeature({
  id: "persistent-storage-renderer-feature",
  register: () => {},
  dependencies: [persistentStorageFeature],
});
