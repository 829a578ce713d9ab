import { dirname } from "node:path";
import { promisify } from "node:util";
import type { ErrnoException } from "#core/utilities/errors/errors.ts";
import type { FileSystem } from "./contracts.ts";

/** What systems answer that can't do this for a folder, or for a file that is only open for reading. */
const inability = ["EACCES", "EINVAL", "EISDIR", "EPERM"];

const unlessUnable = (error: unknown) => {
  if (!inability.includes((error as ErrnoException).code ?? "")) {
    throw error;
  }
};

/** Returns once a file or folder has reached the disk. */
export const syncPath = async (fs: FileSystem, path: string): Promise<void> => {
  try {
    const descriptor = await promisify(fs.open)(path, "r");
    await promisify(fs.fsync)(descriptor).finally(() => promisify(fs.close)(descriptor));
  } catch (error) {
    unlessUnable(error);
  }
};

/** As `syncPath`, for who can't wait. */
export const syncPathSync = (fs: FileSystem, path: string): void => {
  try {
    const descriptor = fs.openSync(path, "r");

    try {
      fs.fsyncSync(descriptor);
    } finally {
      fs.closeSync(descriptor);
    }
  } catch (error) {
    unlessUnable(error);
  }
};

/** After a power failure a file is there only if the folders are on the disk that lead to it. */
export const syncFolders = async (
  fs: FileSystem,
  folder: string,
  firstNewFolder?: string,
): Promise<void> => {
  await syncPath(fs, folder);

  if (firstNewFolder && firstNewFolder.length <= folder.length) {
    await syncFolders(fs, dirname(folder), firstNewFolder);
  }
};
