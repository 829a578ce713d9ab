/*
 * Renames and moves files and folders. A move checks its paths, then tries a rename, and copies
 * only where the system can't rename across disks; the source is removed last, once the copy is
 * complete. A folder that is to be replaced waits under a temporary name until the new one stands.
 */
import { dirname } from "node:path";
import { promisify } from "node:util";
import type { ErrnoException } from "#core/utilities/errors/errors.ts";
import { withThrownErrors } from "#core/utilities/results/unwrap-result.ts";
import {
  copyInjectable,
  moveInjectable,
  renameInjectable,
  renameSyncInjectable,
  tryMoveFileOrRemoveInjectable,
} from "../contracts.ts";
import { checkParentPathsInjectable, checkPathsInjectable } from "./check-paths.ts";
import { createFileError, unlessMissing } from "./file-errors.ts";
import { implementByFs } from "./implement-by-fs.ts";
import { createTemporaryPath } from "./temporary-files.ts";

const createExistsError = (source: string, destination: string) =>
  createFileError(
    "EEXIST",
    destination,
    `Cannot rename "${source}" to "${destination}" because target already exists.`,
  );

export const renameImplementation = implementByFs(
  renameInjectable,
  (fs) =>
    async (source, destination, { overwrite = true } = {}) => {
      // Looks at the path itself, so that a link that leads nowhere also counts as existing.
      if (!overwrite && (await promisify(fs.lstat)(destination).catch(unlessMissing))) {
        throw createExistsError(source, destination);
      }

      await promisify(fs.rename)(source, destination);
    },
);

export const renameSyncImplementation = implementByFs(
  renameSyncInjectable,
  (fs) =>
    (source, destination, { replace = true } = {}) => {
      if (!replace && fs.lstatSync(destination, { throwIfNoEntry: false })) {
        throw createExistsError(source, destination);
      }

      fs.renameSync(source, destination);
    },
);

export const moveImplementation = implementByFs(moveInjectable, (fs, di) => {
  const checkPaths = di.inject(checkPathsInjectable);
  const checkParentPaths = di.inject(checkParentPathsInjectable);
  // These throw instead of answering with a Result, so that a failure reaches the "catch" below
  // with its code.
  const rename = withThrownErrors(di.inject(renameInjectable));
  const copy = withThrownErrors(di.inject(copyInjectable));
  const remove = (path: string) => promisify(fs.rm)(path, { force: true, recursive: true });

  /** Answers whether the source is still there: it can only be copied to another disk. */
  const renameOrCopy = async (source: string, destination: string, overwrite: boolean) => {
    try {
      await rename(source, destination, { overwrite });

      return false;
    } catch (error) {
      if ((error as ErrnoException).code !== "EXDEV") {
        throw error;
      }

      // Without "errorOnExist" the copy would silently skip what exists, and the source would then
      // be removed although it was never copied.
      await copy(source, destination, { overwrite, errorOnExist: true });

      return true;
    }
  };

  /** A folder can't take the place of another, so that one steps aside, and comes back on a failure. */
  const replaceFolder = async (source: string, destination: string) => {
    // Asked for in the parent folder of the destination, to keep both renames on one disk.
    const aside = createTemporaryPath(dirname(destination));
    await promisify(fs.rename)(destination, aside);

    const isSourceLeft = await renameOrCopy(source, destination, false).catch(async (error) => {
      // What a failed copy left behind has to go first, as the old folder can't be renamed onto a
      // folder with content.
      await remove(destination);
      await promisify(fs.rename)(aside, destination);
      throw error;
    });

    await remove(aside);

    return isSourceLeft;
  };

  return async (source, destination, { overwrite = false, dereference = false } = {}) => {
    const { sourceStats, destinationStats, isChangingCase } = await checkPaths(
      source,
      destination,
      "move",
      { dereference },
    );

    // For instance "Readme" to "README" on a disk that ignores case. The usual way would find the
    // destination taken and refuse.
    if (isChangingCase) {
      // What is at the destination is the source itself.
      await promisify(fs.rename)(source, destination);

      return;
    }

    await checkParentPaths(source, sourceStats, destination, "move");
    await promisify(fs.mkdir)(dirname(destination), { recursive: true });

    const isSourceLeft =
      overwrite && destinationStats?.isDirectory()
        ? await replaceFolder(source, destination)
        : await renameOrCopy(source, destination, overwrite);

    if (isSourceLeft) {
      await remove(source);
    }
  };
});

export const tryMoveFileOrRemoveImplementation = implementByFs(
  tryMoveFileOrRemoveInjectable,
  (fs, di) => {
    // Not wrapped like in the move: here the Result is wanted, as "EEXIST" is an expected answer.
    const rename = di.inject(renameInjectable);

    return async (source, destination) => {
      // A missing source is no error, there is just nothing to move.
      if (!(await promisify(fs.lstat)(source).catch(unlessMissing))) {
        return;
      }

      const renaming = await rename(source, destination, { overwrite: false });

      if (renaming.isOk) {
        return;
      }

      if (renaming.error.code !== "EEXIST") {
        throw renaming.error;
      }

      // What is at the destination wins, and the source is given up.
      await promisify(fs.unlink)(source);
    };
  },
);
