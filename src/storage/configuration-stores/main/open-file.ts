/*
 * Opens configuration files for main: content is read, migrated and wrapped in a model that writes
 * each change back to its path. The models are kept in a map, from which a request over the
 * channel is answered with the contents of all files opened so far. Problems in reading are both
 * logged and set in the shared map of file problems.
 */
import { runInAction } from "mobx";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { fileProblemsInjectionToken } from "#storage/file-problems/contracts.ts";
import { putAsideInjectable } from "#storage/file-system/contracts.ts";
import type { ConfigurationFileModel, StoredState } from "../contracts.ts";
import { createFileModel } from "../file-model.ts";
import { DamagedFileError, readContentInjectable } from "../read-content.ts";
import { configurationFilesChannel, getConfigurationFileModelInjectable } from "../sides.ts";
import { migrate } from "./migrate.ts";
import { writeConfigurationFileInjectable } from "./write-file.ts";

export const openFilesInjectable = make(
  "open-configuration-files",
  () => new Map<string, ConfigurationFileModel>(),
);

export const configurationFilesListenerInjectable = getRequestChannelListenerInjectable({
  channel: configurationFilesChannel,
  isAskedAtStart: true,
  // Answers from the models in memory, so a file damaged on disk after it was opened doesn't
  // matter here.
  getHandler: (di) => () =>
    Object.fromEntries(
      Array.from(di.inject(openFilesInjectable), ([path, { store }]) => [path, store]),
    ),
});

export const getConfigurationFileModel = getInjectable({
  id: "get-configuration-file-model",
  injectionToken: getConfigurationFileModelInjectable,
  instantiate: (di) => {
    const readContent = di.inject(readContentInjectable);
    const openFiles = di.inject(openFilesInjectable);
    const writeFile = di.inject(writeConfigurationFileInjectable);
    const problems = di.inject(fileProblemsInjectionToken);
    const putAside = di.inject(putAsideInjectable);
    const logError = di.inject(logErrorInjectionToken);

    const tell = (path: string, problem: string, error: unknown) => {
      logError(`[CONFIGURATION-STORES]: ${problem}`, error);
      runInAction(() => problems.set(path, problem));
    };

    /** A damaged file would keep the application from storing anything in it, at every start. */
    const readOrPutAside = (path: string, contentWhenDamaged: StoredState) => {
      try {
        // The outcome decides what happens to the file: damaged content is replaced by
        // `contentWhenDamaged`, while any other error ends the opening, as going on would
        // overwrite a file that may be intact.
        return readContent(path);
      } catch (error) {
        // What can't be read now may be whole.
        if (!(error instanceof DamagedFileError)) {
          tell(path, `${formatUnknownError(error)}. Its settings are at their defaults.`, error);
          throw error;
        }

        void putAside(path);
        tell(
          path,
          `${path} was damaged, so its settings are at their defaults. The damaged file now lies beside it, with a "~" in its name.`,
          error,
        );

        return contentWhenDamaged;
      }
    };

    return (path, options) => {
      const migrated = migrate(readOrPutAside(path, options.contentWhenDamaged ?? {}), {
        ...options,
        path,
      });

      // Without a callback nothing is opened, and the file stays as it was. With one, the store
      // goes on with what the last successful migration has left.
      if (migrated.failure) {
        if (!options.onFailedMigration) {
          throw migrated.failure;
        }

        options.onFailedMigration(migrated.failure);
      }

      // Creating the model writes nothing. Migrated content reaches the disk with the first
      // change, since each write holds the whole content.
      const model = createFileModel({
        ...options,
        path,
        content: migrated.content,
        write: (next) => writeFile(path, next),
      });
      // Opening the same path again replaces the earlier model in the answers to windows.
      openFiles.set(path, model);

      return model;
    };
  },
});
