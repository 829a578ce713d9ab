import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

// Folders that the application writes as a whole, for those who make extensions. Each takes one request.

/** The files of a folder: texts by their paths in it. */
export type WrittenFiles = Readonly<Record<string, string>>;

/** Says which path a failure is about, in the words of the operating system. */
type Written = Promise<Result<undefined, { readonly message: string }>>;

/**
 * Makes a folder that holds these files. It appears whole or not at all. Without `replaces`, one that is there
 * already is a failure, and stays as it is; with it, one that holds the same is left alone.
 */
export const writeWholeFolderInjectable =
  getSharedFunction<
    (request: {
      readonly directory: string;
      readonly files: WrittenFiles;
      readonly replaces: boolean;
    }) => Written
  >("write-whole-folder");

/**
 * Writes those files of a folder that have changed: the last one after all others, so that it leads to nothing which
 * isn't there. Whatever else is in the folder then goes.
 */
export const updateFolderInjectable =
  getSharedFunction<
    (request: {
      readonly directory: string;
      readonly files: WrittenFiles;
      readonly last: string;
    }) => Written
  >("update-folder");
