/*
 * Hands features arrays whose items outlive the run under a storage key. The factory finds the
 * maps of the calling feature in the loaded local storage and creates one array for each pair of
 * feature and key. A change to an array stays in memory here: the new list goes into valuesByKey,
 * its key into unwrittenKeys, and hasChanged tells that there is something to write. The cell is
 * read without waiting, so loading has to come before the first call.
 */
import { runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { unlessConnectionEnded } from "#desktop/connection/peer.ts";
import { renameInjectable } from "#storage/file-system/contracts.ts";
import {
  createStorageArrayInjectionToken,
  type StorageArray,
  type StorageArrayOptions,
} from "../contracts.ts";
import { createStorageArray } from "./storage-array.ts";
import { createStoredValues, localStorageInjectable } from "./stored-values.ts";

export const createStorageArrayInjectable = getInjectable({
  id: "create-storage-array",
  injectionToken: createStorageArrayInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => {
    const localStorage = di.inject(localStorageInjectable);
    const logError = di.inject(logErrorInjectionToken);
    const rename = di.inject(renameInjectable);

    /** A file that could not be read may hold what the user wants back. */
    const putAside = async (path: string) => {
      const moved = await rename(path, `${path}~${Date.now()}`);

      // ENOENT is the ordinary case of a key that has no file yet, so it is not logged.
      if (!moved.isOk && moved.error.code !== "ENOENT") {
        logError(`Failed to put "${path}" aside`, moved.error);
      }
    };

    return <Item>(
      { sourceNamespace: featureId }: { readonly sourceNamespace: string | undefined },
      { storageKey, validatingTransformer }: StorageArrayOptions<Item>,
    ) => {
      if (featureId === undefined) {
        throw new Error("CreateStorageArray can only be used from within a Feature");
      }

      const { storedValuesByFeature, hasChanged, getPath } = localStorage.get();
      const { arraysByKey, unwrittenKeys, valuesByKey } = getOrInsertWith(
        storedValuesByFeature,
        featureId,
        createStoredValues,
      );

      const create = () => {
        const stored = valuesByKey.get(storageKey) ?? [];
        const isList = Array.isArray(stored);

        // With { "a": 1 } stored, the key is dropped and the array starts empty. The first store
        // then finds no value and puts the file aside.
        if (!isList) {
          // As if it could not be read: another version of the application may want it back.
          valuesByKey.delete(storageKey);
          logError(`"${featureId}" has stored no list under "${storageKey}"`);
        }

        return createStorageArray({
          storedItems: isList ? stored : [],
          validatingTransformer,
          store: (items) => {
            // Has to come before the set below, which makes the key known. Later stores thus leave
            // the file where it is.
            if (!valuesByKey.has(storageKey)) {
              void putAside(getPath(featureId, storageKey)).catch(unlessConnectionEnded);
            }

            valuesByKey.set(storageKey, items);
            unwrittenKeys.add(storageKey);
            runInAction(() => hasChanged.set(true));
          },
        });
      };

      // A second call with the same key gets the first array, and its own validatingTransformer
      // goes unused.
      return getOrInsertWith(arraysByKey, storageKey, create) as StorageArray<Item>;
    };
  },
});
