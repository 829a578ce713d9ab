/*
 * Connects the lists of features to the loaded values. A list starts from the value under its
 * path. Each change puts the new items back there and marks the path as unwritten, which is what
 * the writing waits for.
 */
import { runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { unlessConnectionEnded } from "#desktop/connection/peer.ts";
import { putAsideInjectable } from "#storage/file-system/contracts.ts";
import {
  createStorageArrayInjectionToken,
  type StorageArray,
  type StorageArrayOptions,
} from "../contracts.ts";
import { createStorageArray } from "./storage-array.ts";
import { localStorageInjectable } from "./stored-values.ts";

export const createStorageArrayInjectable = getInjectable({
  id: "create-storage-array",
  injectionToken: createStorageArrayInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => {
    const localStorage = di.inject(localStorageInjectable);
    const logError = di.inject(logErrorInjectionToken);
    const putAside = di.inject(putAsideInjectable);
    // One list for each path. Two lists over the same file would overwrite each other's changes.
    const arraysByPath = new Map<string, unknown>();

    return <Item>(
      { sourceNamespace: featureId }: { readonly sourceNamespace: string | undefined },
      { storageKey, validatingTransformer }: StorageArrayOptions<Item>,
    ) => {
      if (featureId === undefined) {
        throw new Error("CreateStorageArray can only be used from within a Feature");
      }

      const { getPath, valuesByPath, unwritten } = localStorage.get();
      const path = getPath(featureId, storageKey);

      const create = () => {
        // Nothing stored counts as an empty list, without a message.
        const stored = valuesByPath.get(path) ?? [];
        const isList = Array.isArray(stored);

        if (!isList) {
          // As if it could not be read: another version of the application may want it back.
          valuesByPath.delete(path);
          logError(`"${featureId}" has stored no list under "${storageKey}"`);
        }

        return createStorageArray({
          storedItems: isList ? stored : [],
          validatingTransformer,
          store: (items) => {
            if (!valuesByPath.has(path)) {
              // The path is missing when the file could not be read, held no list, or never
              // existed. The request goes out before the path is marked, so the old file is moved
              // before a new one is written. The next line adds the path, so this happens once.
              void putAside(path).catch(unlessConnectionEnded);
            }

            valuesByPath.set(path, items);
            runInAction(() => unwritten.set(path, { featureId, storageKey }));
          },
        });
      };

      // A second call for the same feature and key gets the first list, and its
      // `validatingTransformer` goes unused.
      return getOrInsertWith(arraysByPath, path, create) as StorageArray<Item>;
    };
  },
});
