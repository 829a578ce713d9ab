/*
 * Reads the stored files into a map by path and hands it to the cell that the rest of local
 * storage takes its values from. It goes from the storage folder to the features' folders to the
 * files, side by side within a limit. The cell is filled only when all of that has ended, which
 * also releases whoever waits for the initialisation.
 */
import { observable } from "mobx";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import { fromFileName, toFileName } from "#core/utilities/texts/file-names.ts";
import {
  readDirectoryNamesInjectable,
  readFileAtomicallyInjectable,
  removeFileIfExistsInjectable,
} from "#storage/file-system/contracts.ts";
import { loadingOfLocalStorageInjectionToken } from "../initialization.ts";
import { type LocalStorage, localStorageInjectable } from "./stored-values.ts";

const mostAtOnce = 32;

/**
 * Reads all that is stored. What makes no sense is removed. What only can't be read now stays on the disk,
 * and the window goes on without it.
 */
export const loadLocalStorageInjectable = getInjectable({
  id: "load-local-storage",
  tags: [applicationWindowOnly],
  instantiate: (di) => async (): Promise<LocalStorage> => {
    const joinPaths = di.inject(joinPathsInjectionToken);
    const logError = di.inject(logErrorInjectionToken);
    const removeFile = di.inject(removeFileIfExistsInjectable);
    // Both functions are wrapped once for the whole load, so that the limit spans all features
    // instead of starting anew for each.
    const readNames = withConcurrencyLimit(mostAtOnce)(di.inject(readDirectoryNamesInjectable));
    const readFile = withConcurrencyLimit(mostAtOnce)(di.inject(readFileAtomicallyInjectable));
    const valuesByPath = new Map<string, unknown>();
    const folder = joinPaths(
      await di.inject(directoryForUserDataInjectionToken),
      "ostrel-local-storage-v2",
    );
    // No name gives the storage folder, one a feature's folder, two a file: "some-feature" and
    // "some/key" end in `some-feature/some%2Fkey`. Lists look their values up by the same
    // function, so the paths have to match.
    const getPath = (...names: readonly string[]) => joinPaths(folder, ...names.map(toFileName));

    /** Gives the texts that the names in a folder stand for. */
    const readFolder = async (path: string, failure: string): Promise<readonly string[]> => {
      const names = await readNames(path);

      if (names.isOk) {
        // Names that stand for no text, such as `.DS_Store`, are passed over and stay on the disk.
        return names.value.map(fromFileName).filter((text) => text !== undefined);
      }

      // A missing folder only means that nothing has been stored yet.
      if (names.error.code !== "ENOENT") {
        logError(failure, names.error);
      }

      // A file lies where the folder belongs and would block every later write below it. After
      // other errors, nothing is removed.
      if (names.error.code === "ENOTDIR") {
        await removeFile(path);
      }

      return [];
    };

    const loadValue = async (featureId: string, storageKey: string) => {
      const path = getPath(featureId, storageKey);
      const what = `for the feature "${featureId}" and the key "${storageKey}"`;
      const text = await readFile(path);

      if (!text.isOk) {
        // The path stays out of `valuesByPath`, by which the first change to the list knows that
        // it has to put the file aside.
        logError(`Failed to read the storage file ${what}`, text.error);

        return;
      }

      const value = json.parse(text.value);

      if (value.isOk) {
        valuesByPath.set(path, value.value);
      } else {
        logError(`Failed to deserialize storage data ${what}`);
        // Awaited, so that the removal is over before the window can write a new file to the same
        // path.
        await removeFile(path);
      }
    };

    const loadFeature = async (featureId: string) => {
      const storageKeys = await readFolder(
        getPath(featureId),
        `Failed to read the storage files for the feature "${featureId}"`,
      );
      await Promise.all(storageKeys.map((storageKey) => loadValue(featureId, storageKey)));
    };

    const featureIds = await readFolder(
      getPath(),
      "Failed to read feature names from storage folder",
    );
    await Promise.all(featureIds.map(loadFeature));

    // Lists add to `unwritten`, and the writing observes it. Its entries are replaced as a whole,
    // so they needn't be observable themselves.
    return { getPath, valuesByPath, unwritten: observable.map([], { deep: false }) };
  },
});

export const initializeLocalStorageInjectable = getInjectable({
  id: "initialize-local-storage",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    run: async () => {
      // If loading rejects, the cell stays empty and those who wait are not released.
      di.inject(localStorageInjectable).initialize(await di.inject(loadLocalStorageInjectable)());
      di.inject(logInfoInjectionToken)("initialized");
    },
  }),
});

export const loadingOfLocalStorageInjectable = getInjectable({
  id: "loading-of-local-storage",
  injectionToken: loadingOfLocalStorageInjectionToken,
  tags: [applicationWindowOnly],
  // Waits for the same cell that `run` fills above.
  instantiate: (di) => di.inject(localStorageInjectable).initializationBarrier,
});
