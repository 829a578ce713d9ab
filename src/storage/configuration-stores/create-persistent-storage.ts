/*
 * Makes the function that ties a model to a JSON file. Loading puts the file's content into the
 * model through fromStore, then starts the syncing, which gets functions to read the model and to
 * apply a state to it. What startSyncing returns is handed to the graceful close of the
 * application. Those who wait for the initialization are released last.
 */
import { isEqual, kebabCase } from "es-toolkit";
import { comparer, computed } from "mobx";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { createOnceCell } from "#core/utilities/promises/once-cell.ts";
import { isPromiseLike } from "#core/utilities/values/guards.ts";
import {
  createPersistentStorageInjectable,
  type PersistentStorageOptions,
  type StoredState,
} from "./contracts.ts";
import { getConfigurationFileModelInjectable, startSyncingInjectionToken } from "./sides.ts";

export const createPersistentStorage = getInjectable({
  id: "create-persistent-storage",
  injectionToken: createPersistentStorageInjectable,
  instantiate: async (di) => {
    const userDataFolder = await di.inject(directoryForUserDataInjectionToken);
    const joinPaths = di.inject(joinPathsInjectionToken);
    const getFileModel = await di.inject(getConfigurationFileModelInjectable);
    const startSyncing = di.inject(startSyncingInjectionToken);
    const involveInGracefulClose = di.inject(involveInGracefulCloseOfApplicationInjectionToken);

    return (options: PersistentStorageOptions) => {
      const { configName, cwd = userDataFolder, fromStore, toJSON } = options;
      // Marks the log lines of this store: "ostrel-user-store" becomes "OSTREL-USER-STORE".
      const tag = kebabCase(configName).toUpperCase();
      const logger = di.inject(prefixedLoggerInjectable, tag);
      const initialization = createOnceCell<true>(`initialization-for-${configName}`);

      // Read again and again with every change, so it is made once for each. What can't be stored makes no
      // difference either.
      const current = computed((): StoredState => JSON.parse(JSON.stringify(toJSON())), {
        equals: comparer.structural,
      });
      const read = () => current.get();

      const load = (state: StoredState) => {
        // Kept as unknown because a function typed to return nothing may still be async. Its
        // promise is not awaited, so the model might be filled too late; this is logged, not
        // thrown.
        const outcome: unknown = fromStore(state);

        if (isPromiseLike(outcome)) {
          logger.error(
            `${tag} extends BaseStore<T>'s fromStore method returns a Promise or promise-like object. This is an error and must be fixed.`,
          );
        }
      };

      const apply = (state: StoredState) => {
        // A state that the model already holds is not loaded again, which spares the model
        // needless changes. Both sides are compared as plain JSON data.
        if (!isEqual(state, read())) {
          logger.silly(`syncing ${configName}.json`);
          load(state);
        }
      };

      return {
        waitUntilInitialized: initialization.initializationBarrier,

        loadAndStartSyncing: () => {
          logger.silly("LOADING ...");
          const path = joinPaths(cwd, `${configName}.json`);
          const file = getFileModel(path, options);
          // Comes before the syncing, so that the model holds the file's content and not its
          // defaults when syncing begins.
          load(file.store);
          logger.debug(`LOADED from ${path}`);

          involveInGracefulClose(
            "delist-persistent-storage-syncing-responsibilities",
            startSyncing({ file, read, apply, logger }),
          );
          // Reached only if no step above has thrown, so after a failed load the barrier stays
          // closed.
          initialization.initialize(true);
        },
      };
    };
  },
});
