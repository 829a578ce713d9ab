/*
 * Gathers the storage features of the main process under one feature, so that whoever sets up main
 * has to name only this one. It holds no logic, and the features it names bring their own
 * registrations.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { certificatesMainFeature } from "#storage/certificates/main/feature.ts";
import { cliFeatureForMain, execMainFeature } from "#storage/child-processes/main/feature.ts";
import { clearStateMainFeature } from "#storage/clear-state/main/feature.ts";
import { persistentStorageMainFeature } from "#storage/configuration-stores/main/feature.ts";
import { syncedStoresMainFeature } from "#storage/configuration-stores/synced-stores/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { localStorageFeature } from "#storage/local-storage/feature.ts";
import {
  machineIdMainFeature,
  machineIdMigrateFromOstrelIdFeature,
} from "#storage/machine-id/main/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";

/** Files, programs, and what the application keeps, in the main process. */
export const storageFeatureForMain = getFeature({
  id: "storage-for-main",
  // Nothing to register here: the dependencies are the whole content. The migration of the machine
  // id is named on its own, since machineIdMainFeature does not depend on it.
  register: () => {},
  dependencies: [
    fsMainFeature,
    execMainFeature,
    persistentStorageMainFeature,
    syncedStoresMainFeature,
    certificatesMainFeature,
    localStorageFeature,
    clearStateMainFeature,
    cliFeatureForMain,
    persistedStateForMainFeature,
    machineIdMainFeature,
    machineIdMigrateFromOstrelIdFeature,
  ],
});
