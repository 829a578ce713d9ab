/*
 * Implements the simple file functions, for the most part by one call to the file system each, as
 * a list that the feature registers. Those made by implementByFs answer with a Result that holds
 * whatever the call throws. The few made by implement alone hand back a bare value: a stream, or
 * whether a path exists. Stats pass through toFileStats on their way out, and the bigint variants
 * differ only in the option they give to the call.
 */
import { promisify } from "node:util";
import { implement } from "#core/shared-functions/contracts.ts";
import * as shared from "../contracts.ts";
import { fsInjectable } from "./contracts.ts";
import { implementByFs } from "./implement-by-fs.ts";
import { removeIfExists } from "./remove-if-exists.ts";
import { toFileStats } from "./stats.ts";
import { writeAll } from "./write-all.ts";

/**
 * With "force" a path that doesn't exist counts as removed, and with "recursive" a folder goes
 * with all it holds.
 */
const removal = { force: true, recursive: true };

/**
 * A call that is passed on as it stands receives every argument it is given. One that is wrapped
 * in a function receives just those named there, so an additional option has to be added to the
 * wrapper before it has any effect.
 */
export const operations = [
  implementByFs(shared.accessInjectable, (fs) => promisify(fs.access)),
  implementByFs(shared.accessSyncInjectable, (fs) => fs.accessSync),

  implementByFs(
    shared.statInjectable,
    (fs) => async (path) => toFileStats(await promisify(fs.stat)(path)),
  ),
  implementByFs(shared.statSyncInjectable, (fs) => (path) => toFileStats(fs.statSync(path))),
  implementByFs(
    shared.lstatInjectable,
    (fs) => async (path) => toFileStats(await promisify(fs.lstat)(path)),
  ),
  implementByFs(shared.lstatSyncInjectable, (fs) => (path) => toFileStats(fs.lstatSync(path))),
  implementByFs(
    shared.bigintStatInjectable,
    (fs) => async (path) => toFileStats(await promisify(fs.stat)(path, { bigint: true })),
  ),
  implementByFs(
    shared.bigintStatSyncInjectable,
    (fs) => (path) => toFileStats(fs.statSync(path, { bigint: true })),
  ),
  implementByFs(
    shared.bigintLstatInjectable,
    (fs) => async (path) => toFileStats(await promisify(fs.lstat)(path, { bigint: true })),
  ),
  implementByFs(
    shared.bigintLstatSyncInjectable,
    (fs) => (path) => toFileStats(fs.lstatSync(path, { bigint: true })),
  ),

  implementByFs(shared.readDirectoryNamesInjectable, (fs) => (path) => promisify(fs.readdir)(path)),
  implementByFs(shared.readDirectoryNamesSyncInjectable, (fs) => (path) => fs.readdirSync(path)),
  implementByFs(shared.readLinkInjectable, (fs) => (path) => promisify(fs.readlink)(path)),
  implementByFs(shared.readLinkSyncInjectable, (fs) => (path) => fs.readlinkSync(path)),

  implementByFs(
    shared.readFileAtomicallyInjectable,
    (fs) =>
      (path, { signal, encoding = "utf-8" } = {}) => {
        // Its types leave out the signal, which TypeScript lets pass in a variable.
        const options = { signal, encoding };

        // The encoding makes the outcome text; the buffer variants below leave it out and give
        // bytes. Aborting the signal rejects the promise, which becomes an error in the Result.
        return promisify(fs.readFile)(path, options);
      },
  ),
  implementByFs(shared.readFileSyncInjectable, (fs) => (path) => fs.readFileSync(path, "utf-8")),
  implementByFs(shared.readFileBufferInjectable, (fs) => (path) => promisify(fs.readFile)(path)),
  implementByFs(shared.readFileBufferSyncInjectable, (fs) => (path) => fs.readFileSync(path)),

  implementByFs(shared.ensureDirectoryInjectable, (fs) => async (path, options) => {
    // Parents are made too, and a folder that already exists is no error, unless the options say
    // otherwise, as they come last. The path that a recursive mkdir answers with is dropped.
    await promisify(fs.mkdir)(path, { recursive: true, ...options });
  }),
  implementByFs(shared.ensureDirectorySyncInjectable, (fs) => (path, options) => {
    fs.mkdirSync(path, { recursive: true, ...options });
  }),
  implementByFs(shared.removePathInjectable, (fs) => (path) => promisify(fs.rm)(path, removal)),
  implementByFs(shared.removePathSyncInjectable, (fs) => (path) => fs.rmSync(path, removal)),
  implementByFs(shared.unlinkInjectable, (fs) => promisify(fs.unlink)),
  implementByFs(shared.unlinkSyncInjectable, (fs) => fs.unlinkSync),
  implementByFs(shared.changeModeInjectable, (fs) => promisify(fs.chmod)),
  implementByFs(shared.changeModeSyncInjectable, (fs) => fs.chmodSync),
  implementByFs(shared.symlinkInjectable, (fs) => promisify(fs.symlink)),
  implementByFs(shared.symlinkSyncInjectable, (fs) => fs.symlinkSync),
  implementByFs(
    shared.copyFileInjectable,
    (fs) => (source, destination) => promisify(fs.copyFile)(source, destination),
  ),
  implementByFs(shared.copyFileSyncInjectable, (fs) => fs.copyFileSync),

  implementByFs(
    shared.openInjectable,
    (fs) =>
      (path, { flags = "r", mode } = {}) =>
        promisify(fs.open)(path, flags, mode),
  ),
  implementByFs(
    shared.openSyncInjectable,
    (fs) =>
      (path, flags = "r", mode) =>
        fs.openSync(path, flags, mode),
  ),
  implementByFs(shared.closeInjectable, (fs) => promisify(fs.close)),
  implementByFs(shared.closeSyncInjectable, (fs) => fs.closeSync),
  implementByFs(
    shared.changeFileSystemTimesInjectable,
    (fs) =>
      ({ fd, atime, mtime }) =>
        promisify(fs.futimes)(fd, atime, mtime),
  ),
  implementByFs(
    shared.changeFileSystemTimesSyncInjectable,
    (fs) =>
      ({ fd, atime, mtime }) =>
        fs.futimesSync(fd, atime, mtime),
  ),

  implementByFs(
    shared.writeInjectable,
    (fs) => (descriptor, bytes) => writeAll(fs, descriptor, bytes),
  ),
  implement(shared.createReadStreamInjectable, (di) => di.inject(fsInjectable).createReadStream),

  implement(shared.pathExistsInjectable, (di) => {
    // Already gives a Result, so nothing has to be caught. Any failure counts as "does not exist",
    // also when a folder on the way may not be entered.
    const access = di.inject(shared.accessInjectable);

    return async (path) => (await access(path)).isOk;
  }),
  implement(shared.pathExistsSyncInjectable, (di) => di.inject(fsInjectable).existsSync),

  implementByFs(shared.putAsideInjectable, (fs) => async (path) => {
    // Synchronous on purpose of order: no other code of this process runs between the check and
    // the rename. At the time 1700000000000, "/a/log" becomes "/a/log~1700000000000". If nothing
    // is there, nothing happens.
    if (fs.existsSync(path)) {
      fs.renameSync(path, `${path}~${Date.now()}`);
    }
  }),
  implementByFs(shared.removeFileIfExistsInjectable, (fs) => (path) => removeIfExists(fs, path)),
];
