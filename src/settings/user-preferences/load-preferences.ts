/*
 * Loads the stored preferences before the application loads, in two steps that each have their own
 * catch. First runs whatever is registered for the time before the file is read, such as the move
 * from an older file name. Then the storage is injected and starts syncing.
 */
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { runManyInjectionToken } from "#core/run-many/contracts.ts";
import {
  userPreferencesPersistentStorageInjectable,
  userPreferencesPreMigrationInjectionToken,
} from "./contracts.ts";

/** The application starts even without its preferences: then they are at their defaults. */
export const loadPreferencesInjectable = getInjectable({
  id: "load-user-preferences",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => {
    const logger = di.inject(prefixedLoggerInjectable, "USER-PREFERENCES");
    const prepareFile = di.inject(runManyInjectionToken)(userPreferencesPreMigrationInjectionToken);

    return {
      run: async () => {
        try {
          await prepareFile();
        } catch (error) {
          logger.error("could not prepare the file", error);
        }

        // Runs even if the preparation failed. Injecting the storage is inside the try as well, so
        // a rejection there is logged and run still resolves.
        try {
          const storage = await di.inject(userPreferencesPersistentStorageInjectable);
          storage.loadAndStartSyncing();
        } catch (error) {
          logger.error("could not load the preferences, and goes on with the defaults", error);
        }
      },
    };
  },
});
