import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { secretsMainFeature } from "#storage/secrets/main/feature.ts";
import * as initialize from "./initialize.ts";
import * as storeFile from "./store-file.ts";

/** Lets main keep synced stores in files, encrypted where that is wanted and possible. */
export const syncedStoresMainFeature = getFeature({
  id: "synced-stores-main",
  register: (di) => registerInjectablesFromModules(di, [initialize, storeFile]),
  dependencies: [fsMainFeature, messagingFeature, secretsMainFeature],
});
