import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { FileResult } from "#storage/file-system/contracts.ts";

/** What a feature stores under a key, as its file is to hold it. */
export type ValueToWrite = {
  readonly featureId: string;
  readonly storageKey: string;
  readonly text: string;
};

/** Writes a value to its file. What can't be written, as on a full disk, main keeps for the next page. */
export const writeStoredValueInjectable =
  getSharedFunction<(path: string, value: ValueToWrite) => Promise<FileResult>>(
    "write-stored-value",
  );

/** Gives what earlier pages have stored that is not in the files, or not yet. */
export const getUnwrittenValuesInjectable =
  getSharedFunction<() => Promise<readonly ValueToWrite[]>>("get-unwritten-values");
