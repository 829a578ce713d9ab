import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty, hasTypedProperty, isString } from "#core/utilities/values/guards.ts";
import {
  ensureDirectoryInjectable,
  readDirectoryNamesInjectable,
  readFileSyncInjectable,
} from "#storage/file-system/contracts.ts";
import { isSnapshot, type Snapshot } from "../snapshots.ts";
import type { KeyParts } from "../storage-keys.ts";

/** The values in one file. */
export type StoredValue = Snapshot & { readonly storageKey: KeyParts };

const isKey = (key: unknown): key is KeyParts => Array.isArray(key) && key.every(isString);

export const typeOfSealed = "sealed";

/** Whether the value is encrypted. */
export const isSealed = (stored: object): boolean =>
  hasStringProperty(stored, "type") && stored.type === typeOfSealed;

const isStoredValue = (value: unknown): value is StoredValue =>
  isObject(value) &&
  (isSealed(value) || isSnapshot(value)) &&
  hasTypedProperty(value, "storageKey", isKey);

export const folderOfStoredValuesInjectable = make("folder-of-stored-values", async (di) =>
  di.inject(joinPathsInjectionToken)(
    await di.inject(directoryForUserDataInjectionToken),
    "persisted-state",
  ),
);

/** Some of the values are secrets. */
const folderMode = 0o700;

type StoredValues = {
  /** By the paths of their files. */
  readonly values: ReadonlyMap<string, StoredValue>;
  /** The paths of the files that can't be read. They stay where they are until somebody asks for the value. */
  readonly lost: Set<string>;
};

export const readStoredValuesInjectable = make(
  "read-stored-values",
  (di) => async (): Promise<StoredValues> => {
    const joinPaths = di.inject(joinPathsInjectionToken);
    const logError = di.inject(logErrorInjectionToken);
    const readFile = di.inject(readFileSyncInjectable);
    const values = new Map<string, StoredValue>();
    const lost = new Set<string>();

    const folder = await di.inject(folderOfStoredValuesInjectable);
    await di.inject(ensureDirectoryInjectable)(folder, { mode: folderMode });
    const names = await di.inject(readDirectoryNamesInjectable)(folder);

    if (!names.isOk) {
      logError(`[PERSISTED-STATE]: Could not read the folder "${folder}"`, names.error);

      return { values, lost };
    }

    // The start waits for this, and thousands of small files take longer to wait for than to read.
    for (const name of names.value.filter((each) => each.endsWith(".json"))) {
      const path = joinPaths(folder, name);
      const text = readFile(path);

      if (!text.isOk) {
        lost.add(path);
        logError(`[PERSISTED-STATE]: Could not read "${path}"`, text.error);

        continue;
      }

      const value = json.parse(text.value);

      if (value.isOk && isStoredValue(value.value)) {
        values.set(path, value.value);
      } else {
        lost.add(path);
        // The error of a text that can't be parsed quotes it.
        logError(`[PERSISTED-STATE]: "${path}" does not hold a value`);
      }
    }

    return { values, lost };
  },
);
