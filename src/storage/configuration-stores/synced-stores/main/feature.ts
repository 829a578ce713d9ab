import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import * as initialize from "./initialize.ts";
import * as secrets from "./secrets.ts";
import * as storeFile from "./store-file.ts";

/** Lets main keep synced stores in files, encrypted where that is wanted and possible. */
export const syncedStoresMainFeature = getFeature({
  id: "synced-stores-main",
  register: (di) => registerInjectablesFromModules(di, [initialize, secrets, storeFile]),
  dependencies: [fsMainFeature, messagingFeature, varsFeature],
});
