/*
 * Takes the machine id out of the file of a previous store and removes that file when it is no
 * longer needed. The migration runs only while no id is kept. If it finds one, the file stays for
 * this run, and the step after loading removes it in a later run that starts with a kept id. If it
 * finds none, the file is removed at once.
 */
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { formatError } from "#core/utilities/errors/error-texts.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import {
  readJsonFileInjectable,
  removeFileIfExistsInjectionToken,
} from "#storage/file-system/contracts.ts";
import { keptMachineIdInjectable, migrateMachineIdInjectionToken } from "./machine-id.ts";

// An extension once kept the machine id in a file of its own.

export const localMetadataStorePathInjectable = make("local-metadata-store-path", async (di) =>
  di.inject(joinPathsInjectionToken)(
    await di.inject(directoryForUserDataInjectionToken),
    "extension-store",
    "vovuravarev-ostrel-extension",
    "local-metadata-store.json",
  ),
);

/**
 * A failed removal is only logged, so that it keeps neither the id nor the start from going on.
 */
export const removePreviousStoreFileInjectable = make(
  "remove-previous-store-file",
  (di) => async () => {
    const path = await di.inject(localMetadataStorePathInjectable);
    const removed = await di.inject(removeFileIfExistsInjectionToken)(path);

    if (!removed.isOk) {
      di.inject(logWarningInjectionToken)(
        `Failed to remove previous machine-id storage file: ${formatError(removed.error)}`,
      );
    }
  },
);

export const migrateFromPreviousStoreInjectable = getInjectable({
  id: "migrate-from-previous-store",
  injectionToken: migrateMachineIdInjectionToken,
  instantiate: (di) => async () => {
    const path = await di.inject(localMetadataStorePathInjectable);
    const read = await di.inject(readJsonFileInjectable)(path);

    // { "machineId": "abc", "other": 1 } gives "abc". The file is left in place, as the id is not
    // yet known to be kept.
    if (read.isOk && isObject(read.value) && hasStringProperty(read.value, "machineId")) {
      return read.value.machineId;
    }

    // Warns only if the file could be read but holds no such text. A failed read, as of a missing
    // file, passes silently.
    if (read.isOk) {
      di.inject(logWarningInjectionToken)(
        "Failed to migrate machine-id storages",
        "There is no text `machineId`",
      );
    }

    await di.inject(removePreviousStoreFileInjectable)();

    return undefined;
  },
});

/** Only the next start can be sure that the id has reached its new place. */
export const removeMigratedStoreFileInjectable = getInjectable({
  id: "remove-migrated-store-file",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      // In the run that migrates, this is still undefined, so nothing is removed.
      if (await di.inject(keptMachineIdInjectable)) {
        await di.inject(removePreviousStoreFileInjectable)();
      }
    },
  }),
});
