import { dirname } from "node:path";
import { promisify } from "node:util";
import type { ErrnoException } from "#core/utilities/errors/errors.ts";
import type { FileSystem } from "./contracts.ts";
import { unlessMissing } from "./file-errors.ts";
import { syncPath } from "./sync-path.ts";

/** Removes a file, so that not even a power failure brings it back. */
export const removeIfExists = async (fs: FileSystem, path: string): Promise<void> => {
  try {
    await promisify(fs.unlink)(path);
    await syncPath(fs, dirname(path));
  } catch (error) {
    unlessMissing(error as ErrnoException);
  }
};
