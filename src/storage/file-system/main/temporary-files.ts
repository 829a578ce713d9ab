import { randomUUID } from "node:crypto";
import { join } from "node:path";
import { promisify } from "node:util";
import type { FileSystem } from "./contracts.ts";

const temporaryName = /^\.ostrel-[-0-9a-f]{36}~$/;

/** For what is to take a place in the folder. Who watches the folder leaves names alone that end with "~". */
export const createTemporaryPath = (folder: string): string =>
  join(folder, `.ostrel-${randomUUID()}~`);

const anHour = 3_600_000;

/** Removes the files from a folder that a crash has kept from their places. A young one may be under way. */
export const removeLeftovers = async (fs: FileSystem, folder: string): Promise<void> => {
  const names = await promisify(fs.readdir)(folder);

  for (const name of names.filter((each) => temporaryName.test(each))) {
    const path = join(folder, name);
    const stats = await promisify(fs.lstat)(path);

    // A folder had to make way for another, and may be all that is left of the two.
    if (!stats.isDirectory() && stats.mtimeMs < Date.now() - anHour) {
      await promisify(fs.unlink)(path);
    }
  }
};
