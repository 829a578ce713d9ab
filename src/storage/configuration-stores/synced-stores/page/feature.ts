import { getFeature } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { initializeElectronSyncStore } from "./initialize.ts";

/** Lets a window follow the synced stores of main. */
export const syncedStoresWindowFeature = getFeature({
  id: "synced-stores-window",
  register: (di) => di.register(initializeElectronSyncStore),
  dependencies: [messagingFeature],
});
