/*
 * Gathers the storage features of a window under one feature, as its counterpart does for the main
 * process. It holds no logic of its own. Some of the features named here rely on their
 * counterparts in main: the machine id, for one, is only requested here and has to be answered
 * there.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { certificatesFeature } from "#storage/certificates/feature.ts";
import { portsFeature } from "#storage/child-processes/feature.ts";
import { cliFeatureForRenderer, execWindowFeature } from "#storage/child-processes/page/feature.ts";
import { persistentStorageRendererFeature } from "#storage/configuration-stores/page/feature.ts";
import { syncedStoresWindowFeature } from "#storage/configuration-stores/synced-stores/page/feature.ts";
import { fileProblemsWindowFeature } from "#storage/file-problems/page/feature.ts";
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";
import { localStorageFeatureForRenderer } from "#storage/local-storage/page/feature.ts";
import { machineIdRendererFeature } from "#storage/machine-id/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { migrationRecoveryNotificationFeature } from "#storage/persisted-state/migrations/page/feature.ts";
import { persistedStateForRendererFeature } from "#storage/persisted-state/page/feature.ts";

/** Files, programs, and what the application keeps, in every window. */
export const storageFeatureForPage = getFeature({
  id: "storage-for-page",
  // Empty because the features below register their own injectables. A new storage feature for
  // windows is added to the dependencies, not here.
  register: () => {},
  dependencies: [
    fileProblemsWindowFeature,
    fsWindowFeature,
    certificatesFeature,
    cliFeatureForRenderer,
    persistedStateForRendererFeature,
    machineIdRendererFeature,
    execWindowFeature,
    migrationRecoveryNotificationFeature,
    persistentStorageRendererFeature,
    syncedStoresWindowFeature,
    localStorageFeatureForRenderer,
    portsFeature,
    persistedStateFeature,
  ],
});
