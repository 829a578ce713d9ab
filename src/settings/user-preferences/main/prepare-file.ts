/*
 * Moves config.json in the user data folder to the name under which the preferences are read now.
 * It has to happen before the first read, or the older preferences would be missed.
 */
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { tryMoveFileOrRemoveInjectable } from "#storage/file-system/contracts.ts";
import { userPreferencesPreMigrationInjectionToken } from "../contracts.ts";

/**
 * Must stay the name that the storage reads.
 */
const fileName = "ostrel-user-store.json";

/** Older versions gave the file another name. */
export const userPreferencesStorageFileNameMigrationInjectable = getInjectable({
  id: "preferences-storage-file-name-migration",
  injectionToken: userPreferencesPreMigrationInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      // Awaited within run, so a failure here is caught and logged by the loader, which then goes
      // on to load the preferences.
      const folder = await di.inject(directoryForUserDataInjectionToken);
      const joinPaths = di.inject(joinPathsInjectionToken);
      const moveOrRemove = di.inject(tryMoveFileOrRemoveInjectable);

      unwrapResult(
        await moveOrRemove(joinPaths(folder, "config.json"), joinPaths(folder, fileName)),
      );
    },
  }),
});
