import { getInjectable, make } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import type { ConfigurationFileModel } from "../contracts.ts";
import { createFileModel } from "../file-model.ts";
import { readContentInjectable } from "../read-content.ts";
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

    return (path, options) => {
      const migrated = migrate(readContent(path), { ...options, path });

      if (migrated.failure) {
        if (!options.onFailedMigration) {
          throw migrated.failure;
        }

        options.onFailedMigration(migrated.failure);
      }

      const model = createFileModel({
        ...options,
        path,
        content: migrated.content,
        write: (next) => writeFile(path, next),
      });
      openFiles.set(path, model);

      return model;
    };
  },
});
