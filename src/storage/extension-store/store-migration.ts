/*
 * Makes migrations that read the JSON file of an extension's store below the user data folder and
 * pass the outcome to one of two callbacks.
 */
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import { getStoreMigrationInjectionToken } from "./contracts.ts";

export const getStoreMigrationInjectable = provide(getStoreMigrationInjectionToken, (di) => {
  const joinPaths = di.inject(joinPathsInjectionToken);
  const readJsonFile = di.inject(readJsonFileInjectable);

  return ({ orderNumber, extensionName, configName, onSuccess, onError }) => ({
    orderNumber,
    migrate: async () => {
      // The folder comes as a promise, so it is awaited in the run, and making a migration stays
      // synchronous.
      const userData = await di.inject(directoryForUserDataInjectionToken);
      const content = await readJsonFile(
        joinPaths(userData, "extension-store", extensionName, `${configName}.json`),
      );

      // Awaited, so that the migration ends only once the callback has, and fails if it rejects.
      await (content.isOk ? onSuccess(content.value) : onError("Error reading file"));
    },
  });
});
