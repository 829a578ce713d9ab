/*
 * Copies one entry, and for a folder everything below it that the filter lets through. copyEntry
 * chooses by the stats of the source, and copyFolder calls it again for its children, so the two
 * walk the tree together. Files and links end in putAtDestination, which first settles whether
 * something already there may give way. The stats travel along in each entry: whoever calls
 * copyEntry must have looked at both sides beforehand, since nothing here looks at the source
 * again.
 */
import type { BigIntStats } from "node:fs";
import { join } from "node:path";
import { promisify } from "node:util";
import type { CopyOptions } from "../contracts.ts";
import type { CheckPaths } from "./check-paths.ts";
import type { FileSystem } from "./contracts.ts";
import { createFileError, unlessMissing } from "./file-errors.ts";
import { syncPath } from "./sync-path.ts";
import { putInPlace } from "./temporary-files.ts";

/** What every step of a copy goes by. */
type Copying = {
  readonly fs: FileSystem;
  readonly options: Required<CopyOptions>;
  readonly checkPaths: CheckPaths;
  readonly isLogicalChildPath: (parent: string, candidate: string) => boolean;
};

/** A file or folder on its way. */
type Entry = {
  readonly source: string;
  readonly sourceStats: BigIntStats;
  readonly destination: string;
  /**
   * Undefined means that nothing was at the destination when it was checked.
   */
  readonly destinationStats: BigIntStats | undefined;
};

export const copyEntry = async (copying: Copying, entry: Entry): Promise<void> => {
  const { sourceStats: stats, source } = entry;
  const { onSocketInSource, onFifoInSource, onUnknownInSource } = copying.options;

  if (stats.isDirectory()) {
    await copyFolder(copying, entry);
  } else if (stats.isSymbolicLink()) {
    await copyLink(copying, entry);
  } else if (stats.isFile() || stats.isCharacterDevice() || stats.isBlockDevice()) {
    await copyFile(copying, entry);
  } else if (stats.isSocket()) {
    // An ignored socket leaves nothing at the destination, and the copy goes on with the next
    // entry.
    refuseUnless(onSocketInSource === "ignore", source, `Cannot copy socket "${source}"`);
  } else if (stats.isFIFO()) {
    refuseUnless(onFifoInSource === "ignore", source, `Cannot copy FIFO "${source}"`);
  } else {
    refuseUnless(
      onUnknownInSource === "ignore",
      source,
      `Cannot copy unknown entry at "${source}"`,
    );
  }
};

const refuseUnless = (isIgnored: boolean, path: string, message: string) => {
  if (!isIgnored) {
    throw createFileError("ENOTSUP", path, message);
  }
};

const copyFolder = async (copying: Copying, entry: Entry) => {
  const { fs, options, checkPaths } = copying;
  // With "recursive" a folder that is already there is no error, so the copy merges into it.
  await promisify(fs.mkdir)(entry.destination, { recursive: true });

  for (const name of await promisify(fs.readdir)(entry.source)) {
    const source = join(entry.source, name);
    const destination = join(entry.destination, name);
    // Gives the stats of both sides for the child, which complete its entry below. A folder that
    // the filter turns down is skipped with all it holds.
    const stats = await checkPaths(source, destination, "copy", options);

    if (await options.filter(source, destination)) {
      await copyEntry(copying, { source, destination, ...stats });
    }
  }

  if (entry.destinationStats) {
    await promisify(fs.chmod)(entry.destination, Number(entry.sourceStats.mode));
  }
};

const copyFile = (copying: Copying, entry: Entry) =>
  putAtDestination(copying, entry, async (path) => {
    const { fs, options } = copying;
    // Times from before the copy, as reading the source may change when it was last accessed.
    const { atime, mtime } = entry.sourceStats;
    // With its permissions.
    await promisify(fs.copyFile)(entry.source, path);

    if (options.preserveTimestamps) {
      await promisify(fs.utimes)(path, atime, mtime);
    }

    if (entry.destinationStats) {
      await syncPath(fs, path);
    }
  });

const copyLink = (copying: Copying, entry: Entry) =>
  putAtDestination(copying, entry, async (path) => {
    const { fs } = copying;
    const target = await promisify(fs.readlink)(entry.source);

    if (entry.destinationStats?.isSymbolicLink()) {
      await assertMayReplaceLink(copying, entry.destination, target);
    }

    // The target is written as it was read. A relative one is thus followed from the new place: a
    // link to "tool" copied from "/a" to "/b" leads to "/b/tool".
    await promisify(fs.symlink)(target, path);
  });

const assertMayReplaceLink = async (
  { fs, isLogicalChildPath }: Copying,
  link: string,
  newTarget: string,
) => {
  const target = await promisify(fs.readlink)(link);

  // A link to "/a/b" can't be replaced by one to "/a".
  if (isLogicalChildPath(newTarget, target)) {
    const message = `Cannot copy "${newTarget}" to a subdirectory of itself, "${target}"`;
    throw createFileError("EEXIST", target, message);
  }

  // Follows the link, so one that leads nowhere gives undefined and may be replaced.
  const stats = await promisify(fs.stat)(link).catch(unlessMissing);

  if (stats?.isDirectory() && isLogicalChildPath(target, newTarget)) {
    const message = `Cannot overwrite directory "${target}" with "${newTarget}"`;
    throw createFileError("EISDIR", target, message);
  }
};

/** What is there already gives way only if it may. */
const putAtDestination = async (
  { fs, options }: Copying,
  { destination, destinationStats }: Entry,
  make: (path: string) => Promise<void>,
) => {
  // With neither "overwrite" nor "errorOnExist", what exists stays as it is, without an error, and
  // "make" never runs.
  if (!destinationStats || options.overwrite) {
    await putInPlace(fs, destination, make);
  } else if (options.errorOnExist) {
    throw createFileError("EEXIST", destination, `"${destination}" already exists`);
  }
};
