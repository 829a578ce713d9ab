import { isPlainObject } from "es-toolkit";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  putAsideInjectable,
  readJsonFileInjectable,
  tryMoveFileOrRemoveInjectable,
} from "#storage/file-system/contracts.ts";
import { userPreferencesPreMigrationInjectionToken } from "../contracts.ts";

const fileName = "ostrel-user-store.json";

/** Older versions gave the file another name. */
export const userPreferencesStorageFileNameMigrationInjectable = getInjectable({
  id: "preferences-storage-file-name-migration",
  injectionToken: userPreferencesPreMigrationInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      const folder = await di.inject(directoryForUserDataInjectionToken);
      const joinPaths = di.inject(joinPathsInjectionToken);
      const moveOrRemove = di.inject(tryMoveFileOrRemoveInjectable);

      unwrapResult(
        await moveOrRemove(joinPaths(folder, "config.json"), joinPaths(folder, fileName)),
      );
    },
  }),
});

/** A damaged file would keep the application from storing any preference, at every start. */
export const setDamagedFileAsideInjectable = getInjectable({
  id: "set-damaged-preferences-file-aside",
  injectionToken: userPreferencesPreMigrationInjectionToken,
  instantiate: (di) => ({
    runAfter: userPreferencesStorageFileNameMigrationInjectable,
    run: async () => {
      const folder = await di.inject(directoryForUserDataInjectionToken);
      const path = di.inject(joinPathsInjectionToken)(folder, fileName);
      const content = await di.inject(readJsonFileInjectable)(path);

      // What can't be read now may be whole.
      const isDamaged = content.isOk
        ? !isPlainObject(content.value)
        : content.error instanceof SyntaxError;

      if (!isDamaged) {
        return;
      }

      unwrapResult(await di.inject(putAsideInjectable)(path));
      di.inject(prefixedLoggerInjectable, "USER-PREFERENCES").error(
        "the file was damaged: it now lies beside its place, and the preferences are at their defaults",
      );
    },
  }),
});
