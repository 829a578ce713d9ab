/*
 * Opens the persistent store of the clusters and loads it before the application has loaded. The
 * store does no conversion itself: `storedClustersInjectable` gives it one function that spreads a
 * file's content over observable state and one that collects that state again. The order at start
 * matters. Local storage is awaited first, then the user preferences, and the cluster store is
 * created after both.
 */
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { storeMigrationVersionInjectable } from "#core/platform/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { awaitInitializationOrTimeout } from "#core/utilities/promises/await-initialization.ts";
import { userPreferencesPersistentStorageInjectable } from "#settings/user-preferences/contracts.ts";
import {
  createPersistentStorageInjectable,
  persistentStorageMigrationsInjectable,
} from "#storage/configuration-stores/contracts.ts";
import { initializationOfLocalStorageInjectionToken } from "#storage/local-storage/contracts.ts";
import {
  clusterStoreMigrationInjectionToken,
  clustersPersistentStorageInjectionToken,
} from "./contracts.ts";
import { storedClustersInjectable } from "./stored-clusters.ts";

export const clustersPersistentStorageInjectable = provide(
  clustersPersistentStorageInjectionToken,
  async (di) => {
    const storedClusters = di.inject(storedClustersInjectable);
    const createPersistentStorage = await di.inject(createPersistentStorageInjectable);

    // The records are handled as whole values here. `fromStore` and `toJSON` belong to the same
    // object, so records refused on loading are still there when the store asks for its content.
    return createPersistentStorage({
      configName: "ostrel-cluster-store",
      accessPropertiesByDotNotation: false,
      projectVersion: di.inject(storeMigrationVersionInjectable),
      migrations: await di.inject(
        persistentStorageMigrationsInjectable,
        clusterStoreMigrationInjectionToken,
      ),
      fromStore: storedClusters.fromStorage,
      toJSON: storedClusters.toStorage,
    });
  },
);

/**
 * In milliseconds, so 5000 is five seconds. It bounds the wait for the user preferences; the
 * loading of the clusters is not measured against it.
 */
export const storageInitializationTimeoutMsInjectable = make(
  "storage-initialization-timeout-ms",
  () => 5000,
);

/** The application starts even without the preferences of its clusters. */
export const storageInitializationInjectable = getInjectable({
  id: "storage-initialization",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      await di.inject(initializationOfLocalStorageInjectionToken);

      // Their migration still reads the file of the clusters as older versions have left it.
      const userPreferences = await di.inject(userPreferencesPersistentStorageInjectable);
      await awaitInitializationOrTimeout(userPreferences.waitUntilInitialized, {
        delay: di.inject(delayInjectionToken),
        logWarning: di.inject(logWarningInjectionToken),
        timeoutMs: di.inject(storageInitializationTimeoutMsInjectable),
        context: "storage-initialization",
        storageName: "userPreferencesPersistentStorage",
      });

      // Creating the store is inside the `try` too, since a rejected injection would otherwise
      // reject `run` just as a failed load would. The two steps above are outside it, so what they
      // throw does reach the caller.
      try {
        const storage = await di.inject(clustersPersistentStorageInjectionToken);
        storage.loadAndStartSyncing();
      } catch (error) {
        di.inject(logErrorInjectionToken)(
          "[storage-initialization]: failed to load and start syncing the cluster store; continuing with an empty cluster store.",
          error,
        );
      }
    },
  }),
});
