import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";
import { persistentStorageFeature } from "../feature.ts";
import * as openFile from "./open-file.ts";
import * as substitutes from "./substitutes.ts";
import * as sync from "./sync.ts";

/** Lets a window follow the configuration stores of main, and hand its changes over. */
export const persistentStorageRendererFeature = getFeature({
  id: "persistent-storage-renderer-feature",
  register: (di) => registerInjectablesFromModules(di, [openFile, substitutes, sync]),
  dependencies: [persistentStorageFeature, fsWindowFeature],
});
