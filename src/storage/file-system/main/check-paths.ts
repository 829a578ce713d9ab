/*
 * Refuses copies and moves that cannot work, by throwing errors with file system codes before the
 * disk is touched. The first check compares the two entries and returns their stats; the second
 * takes the source's stats and climbs from the destination's real path to look for the source
 * above it. Entries are recognised by inode and device, not by name.
 */
import type { BigIntStats } from "node:fs";
import { basename, dirname, resolve } from "node:path";
import { promisify } from "node:util";
import { isLogicalChildPathInjectionToken } from "#core/basics/contracts.ts";
import type { FactoryFor } from "#core/container/alias.ts";
import { make } from "#core/container/injectable.ts";
import { fsInjectable } from "./contracts.ts";
import { createFileError, unlessMissing } from "./file-errors.ts";

export type Operation = "copy" | "move";

/**
 * Zeros never match, so two entries without an inode number do not pass for one. Bigints keep
 * large inode numbers exact.
 */
const isSameEntry = (one: BigIntStats, other: BigIntStats) =>
  one.ino !== 0n && one.ino === other.ino && one.dev !== 0n && one.dev === other.dev;

const createInsideItselfError = (operation: Operation, source: string, destination: string) =>
  createFileError(
    "ENOTSUP",
    destination,
    `Cannot ${operation} '${source}' to a subdirectory of itself, '${destination}'.`,
  );

export type CheckPaths = ReturnType<FactoryFor<typeof checkPathsInjectable>>;

/** A check that finds what stands in the way of copying or moving before anything changes. */
export const checkPathsInjectable = make("check-paths", (di) => {
  const fs = di.inject(fsInjectable);
  const isLogicalChildPath = di.inject(isLogicalChildPathInjectionToken);

  return async (
    source: string,
    destination: string,
    operation: Operation,
    { dereference }: { readonly dereference: boolean },
  ) => {
    // When links are not followed, a link and the file it leads to are two entries, so one may
    // replace the other.
    const getStats = promisify(dereference ? fs.stat : fs.lstat);
    const sourceStats = await getStats(source, { bigint: true });
    // A missing destination is fine and skips the three comparisons that need its stats; a missing
    // source rejects.
    const destinationStats = await getStats(destination, { bigint: true }).catch(unlessMissing);

    if (destinationStats && isSameEntry(sourceStats, destinationStats)) {
      // Moving "text" to "Text" gets through here: the names differ, but are equal in lower case.
      // The flag tells the caller why source and destination are one entry.
      const [from, to] = [basename(source), basename(destination)];

      // On a file system that does not tell the two names apart.
      if (operation === "move" && from !== to && from.toLowerCase() === to.toLowerCase()) {
        return { sourceStats, destinationStats, isChangingCase: true };
      }

      throw createFileError(
        "EEXIST",
        destination,
        `'${destination}' and '${source}' are the same file`,
      );
    }

    if (destinationStats && sourceStats.isDirectory() && !destinationStats.isDirectory()) {
      throw createFileError(
        "ENOTDIR",
        destination,
        `Cannot overwrite non-directory '${destination}' with directory '${source}'.`,
      );
    }

    if (destinationStats?.isDirectory() && !sourceStats.isDirectory()) {
      throw createFileError(
        "EISDIR",
        destination,
        `Cannot overwrite directory '${destination}' with non-directory '${source}'.`,
      );
    }

    // Looks at the two paths as given. A way into the source through a link is found by the other
    // check.
    if (sourceStats.isDirectory() && isLogicalChildPath(source, destination)) {
      throw createInsideItselfError(operation, source, destination);
    }

    return { sourceStats, destinationStats, isChangingCase: false };
  };
});

/** Finds a destination that lies inside the source by way of links. */
export const checkParentPathsInjectable = make("check-parent-paths", (di) => {
  const fs = di.inject(fsInjectable);

  /** Of the path, or of the nearest folder above it that is there. */
  const getRealPath = async (path: string): Promise<string> =>
    (await promisify(fs.realpath)(path).catch(unlessMissing)) ?? getRealPath(dirname(path));

  return async (
    source: string,
    sourceStats: BigIntStats,
    destination: string,
    operation: Operation,
  ) => {
    if (!sourceStats.isDirectory()) {
      return;
    }

    // For "source/new/copy" with no "new" yet, this gives the real path of "source". Resolving
    // first makes the path absolute, so the climb ends at the root at the latest.
    let folder = await getRealPath(resolve(destination));

    while (!isSameEntry(await promisify(fs.stat)(folder, { bigint: true }), sourceStats)) {
      // The root is its own parent. It has been compared by now, so the source is nowhere above
      // the destination.
      if (folder === dirname(folder)) {
        return;
      }

      folder = dirname(folder);
    }

    throw createInsideItselfError(operation, source, destination);
  };
});
