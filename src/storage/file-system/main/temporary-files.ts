import { randomUUID } from "node:crypto";
import { dirname, join } from "node:path";
import { promisify } from "node:util";
import type { ErrnoException } from "#core/utilities/errors/errors.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { FileSystem } from "./contracts.ts";
import { unlessMissing } from "./file-errors.ts";

const temporaryName = /^\.ostrel-[-0-9a-f]{36}~$/;

/**
 * The path of a file that is to take a place in the folder. Who watches the folder leaves names alone that end
 * with "~".
 */
export const createTemporaryPath = (folder: string): string =>
  join(folder, `.ostrel-${randomUUID()}~`);

/**
 * Lets a file or link take a path's place only once it is whole. Should that fail, what was there before is
 * there still.
 */
export const putInPlace = async (
  fs: FileSystem,
  path: string,
  make: (temporary: string) => Promise<void>,
): Promise<void> => {
  const temporary = createTemporaryPath(dirname(path));

  try {
    await make(temporary);
    await promisify(fs.rename)(temporary, path);
  } catch (error) {
    await promisify(fs.rm)(temporary, { force: true }).catch(noop);
    throw asErrorOf(path, temporary, error);
  }
};

/** Nobody knows the file beside it. Of a full disk, the system says no file at all. */
export const asErrorOf = (path: string, temporary: string, error: unknown): Error => {
  const { message, path: failed } = error as ErrnoException;

  return Object.assign(error as Error, {
    path: failed === undefined || failed === temporary ? path : failed,
    message: failed === undefined ? `${message} '${path}'` : message.replaceAll(temporary, path),
  });
};

const anHour = 3_600_000;

/** Removes the files from a folder that a crash has kept from their places. A young one may be under way. */
export const removeLeftovers = async (fs: FileSystem, folder: string): Promise<void> => {
  const names = await promisify(fs.readdir)(folder);

  for (const name of names.filter((each) => temporaryName.test(each))) {
    const path = join(folder, name);
    // Others may have taken their places meanwhile.
    const stats = await promisify(fs.lstat)(path).catch(unlessMissing);

    // A folder had to make way for another, and may be all that is left of the two.
    if (stats && !stats.isDirectory() && stats.mtimeMs < Date.now() - anHour) {
      await promisify(fs.unlink)(path).catch(unlessMissing);
    }
  }
};
