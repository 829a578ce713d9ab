import { getInjectable } from "#core/container/injectable.ts";
import { createFileModel } from "../file-model.ts";
import { readContentInjectable } from "../read-content.ts";
import { getConfigurationFileModelInjectable } from "../sides.ts";
import { migrate } from "./migrate.ts";
import { writeConfigurationFileInjectable } from "./write-file.ts";

export const getConfigurationFileModel = getInjectable({
  id: "get-configuration-file-model",
  injectionToken: getConfigurationFileModelInjectable,
  instantiate: (di) => {
    const readContent = di.inject(readContentInjectable);
    const writeFile = di.inject(writeConfigurationFileInjectable);

    return (path, options) => {
      const migrated = migrate(readContent(path), { ...options, path });

      if (migrated.failure) {
        if (!options.onFailedMigration) {
          throw migrated.failure;
        }

        options.onFailedMigration(migrated.failure);
      }

      return createFileModel({
        ...options,
        path,
        content: migrated.content,
        write: (next) => writeFile(path, next),
      });
    };
  },
});
