/*
 * Joins the reading and writing of preferences to a persistent store with its name, version and
 * migrations. What the store holds goes to `fromStorage`, and what it saves comes from
 * `toStorage`, both under a single "preferences" key.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { storeMigrationVersionInjectable } from "#core/platform/contracts.ts";
import {
  createPersistentStorageInjectable,
  persistentStorageMigrationsInjectable,
} from "#storage/configuration-stores/contracts.ts";
import {
  userPreferencesMigrationInjectionToken,
  userPreferencesPersistentStorageInjectable,
} from "./contracts.ts";
import { storedPreferencesInjectable } from "./stored-preferences.ts";

export const userPreferencesPersistentStorage = getInjectable({
  id: "user-preferences-persistent-storage",
  injectionToken: userPreferencesPersistentStorageInjectable,
  // The store factory and the migrations are both awaited, so whoever injects this gets a promise
  // of the storage.
  instantiate: async (di) => {
    const logger = di.inject(prefixedLoggerInjectable, "USER-PREFERENCES");
    const preferences = di.inject(storedPreferencesInjectable);
    const createPersistentStorage = await di.inject(createPersistentStorageInjectable);

    return createPersistentStorage({
      configName: "ostrel-user-store",
      projectVersion: di.inject(storeMigrationVersionInjectable),
      migrations: await di.inject(
        persistentStorageMigrationsInjectable,
        userPreferencesMigrationInjectionToken,
      ),
      fromStore: (state) => preferences.fromStorage(state.preferences),
      // The state is collected anew at each call, so a save holds the values of that moment.
      toJSON: () => ({ preferences: preferences.toStorage() }),
      contentWhenDamaged: {
        preferences: { allowErrorReporting: false, downloadKubectlBinaries: false },
      },
      // The error is only logged here, not thrown further.
      onFailedMigration: (error) =>
        logger.error("a migration failed, and is tried again at the next start", error),
    });
  },
});
