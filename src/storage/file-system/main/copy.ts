/*
 * Copies a file or a folder tree. It completes the options, checks both paths and then the parents
 * of the destination, and only afterwards writes anything. The walk itself is done by copyEntry,
 * which gets the same checks for the children.
 */
import { dirname } from "node:path";
import { promisify } from "node:util";
import { isLogicalChildPathInjectionToken } from "#core/basics/contracts.ts";
import { copyInjectable } from "../contracts.ts";
import { checkParentPathsInjectable, checkPathsInjectable } from "./check-paths.ts";
import { copyEntry } from "./copy-entry.ts";
import { implementByFs } from "./implement-by-fs.ts";

/**
 * Unless told otherwise, a copy quietly keeps what is already at the destination.
 */
const defaults = {
  overwrite: false,
  errorOnExist: false,
  preserveTimestamps: false,
  dereference: false,
  filter: () => true,
  onFifoInSource: "ignore",
  onSocketInSource: "ignore",
  onUnknownInSource: "ignore",
} as const;

export const copyImplementation = implementByFs(copyInjectable, (fs, di) => {
  const checkPaths = di.inject(checkPathsInjectable);
  const checkParentPaths = di.inject(checkParentPathsInjectable);
  const isLogicalChildPath = di.inject(isLogicalChildPathInjectionToken);

  return async (source, destination, given) => {
    const options = { ...defaults, ...given };
    const stats = await checkPaths(source, destination, "copy", options);
    await checkParentPaths(source, stats.sourceStats, destination, "copy");

    // If the source itself is turned down, not even the parent folder is made, and the copy still
    // succeeds.
    if (await options.filter(source, destination)) {
      await promisify(fs.mkdir)(dirname(destination), { recursive: true });
      await copyEntry(
        { fs, options, checkPaths, isLogicalChildPath },
        { source, destination, ...stats },
      );
    }
  };
});
