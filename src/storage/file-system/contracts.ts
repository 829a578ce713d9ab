import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import {
  getLocalFunction,
  getSharedFunction,
  getSharedStream,
  getSynchronousSharedFunction,
} from "#core/shared-functions/contracts.ts";
import type { ErrnoException } from "#core/utilities/errors/errors.ts";
import type { json } from "#core/utilities/parsers/json.ts";
import type { yaml } from "#core/utilities/parsers/yaml.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

// Every process has these functions. Those of windows ask main, which does the work as a whole.

/** The error is that of the operating system, with its `code` ("ENOENT", "EEXIST" …) and `path`. */
export type FileResult<Value = undefined> = Result<Value, ErrnoException>;

type ForPath<Value = undefined> = (path: string) => Promise<FileResult<Value>>;
type ForPathSync<Value = undefined> = (path: string) => FileResult<Value>;

type FromTo<Options = never> = (
  source: string,
  destination: string,
  options?: Options,
) => Promise<FileResult>;

export type FileKind =
  | "file"
  | "directory"
  | "symbolic link"
  | "pipe"
  | "socket"
  | "block device"
  | "character device"
  | "unknown";

export type FileStats<Integer extends number | bigint = number> = {
  readonly kind: FileKind;
  readonly dev: Integer;
  readonly ino: Integer;
  /** The permissions, and the kind in bits. */
  readonly mode: Integer;
  readonly size: Integer;
  readonly atime: Date;
  readonly mtime: Date;
  readonly mtimeMs: Integer;
  /** When anything of the file was last changed, which programs can't set otherwise. */
  readonly ctimeMs: Integer;
};

// Looking at files and folders

export const accessInjectable =
  getSharedFunction<(path: string, mode?: number) => Promise<FileResult>>("access");
export const accessSyncInjectable =
  getSynchronousSharedFunction<(path: string, mode?: number) => FileResult>("access-sync");

export const pathExistsInjectable =
  getSharedFunction<(path: string) => Promise<boolean>>("path-exists");

export const pathExistsSyncInjectionToken =
  getServiceInjectionToken<(path: string) => boolean>("path-exists-sync");
export const pathExistsSyncInjectable = getSynchronousSharedFunction(
  "path-exists-sync",
  pathExistsSyncInjectionToken,
);

/** Tells of what a link leads to. */
export const statInjectable = getSharedFunction<ForPath<FileStats>>("stat");
export const statSyncInjectable = getSynchronousSharedFunction<ForPathSync<FileStats>>("stat-sync");

/** Tells of a link itself. */
export const lstatInjectable = getSharedFunction<ForPath<FileStats>>("lstat");
export const lstatSyncInjectable =
  getSynchronousSharedFunction<ForPathSync<FileStats>>("lstat-sync");

/** With integers of 64 bits, which tell any two files apart. */
export const bigintStatInjectable = getSharedFunction<ForPath<FileStats<bigint>>>("bigint-stat");
export const bigintStatSyncInjectable =
  getSynchronousSharedFunction<ForPathSync<FileStats<bigint>>>("bigint-stat-sync");
export const bigintLstatInjectable = getSharedFunction<ForPath<FileStats<bigint>>>("bigint-lstat");
export const bigintLstatSyncInjectable =
  getSynchronousSharedFunction<ForPathSync<FileStats<bigint>>>("bigint-lstat-sync");

export const readDirectoryNamesInjectable =
  getSharedFunction<ForPath<readonly string[]>>("read-directory-names");
export const readDirectoryNamesSyncInjectable = getSynchronousSharedFunction<
  ForPathSync<readonly string[]>
>("read-directory-names-sync");

export const readLinkInjectable = getSharedFunction<ForPath<string>>("read-link");
export const readLinkSyncInjectable =
  getSynchronousSharedFunction<ForPathSync<string>>("read-link-sync");

/** Fails with the reason why a path is no folder, to be put behind the caller's own words. */
export const validateDirectoryInjectable =
  getSharedFunction<(path: string) => Promise<Result<undefined, string>>>("validate-directory");

/** Resolves once there is something at the path. */
export const waitForPathInjectable =
  getSharedFunction<(path: string) => Promise<void>>("wait-for-path");

// Reading

type Encoding = "utf-8" | "ascii" | "latin1" | "utf16le" | "base64" | "hex";

type ReadFileOptions = {
  readonly signal?: AbortSignal | undefined;
  readonly encoding?: Encoding | undefined;
};

/** Reads a text, as a whole: what is being written to it atomically is seen before or after, never in between. */
export const readFileAtomicallyInjectionToken = getServiceInjectionToken<
  (path: string, options?: ReadFileOptions) => Promise<FileResult<string>>
>("read-file-atomically-injection-token");
export const readFileAtomicallyInjectable = getSharedFunction(
  "read-file-atomically",
  readFileAtomicallyInjectionToken,
);
export const readFileSyncInjectable =
  getSynchronousSharedFunction<ForPathSync<string>>("read-file-sync");

export const readFileBufferInjectable = getSharedFunction<ForPath<Uint8Array>>("read-file-buffer");
export const readFileBufferSyncInjectable =
  getSynchronousSharedFunction<ForPathSync<Uint8Array>>("read-file-buffer-sync");

/** `for await (const bytes of createReadStream(path)) { … }` */
export const createReadStreamInjectionToken = getServiceInjectionToken<
  (
    path: string,
    options?: {
      readonly start?: number;
      readonly end?: number;
      readonly signal?: AbortSignal | undefined;
    },
  ) => AsyncIterable<Uint8Array>
>("create-read-stream-injection-token");
export const createReadStreamInjectable = getSharedStream(
  "create-read-stream",
  createReadStreamInjectionToken,
);

/** The file holds whatever was written to it: check the value before you trust its form. */
export const readJsonFileInjectable =
  getSharedFunction<
    (
      path: string,
      options?: ReadFileOptions & Parameters<typeof json.parse>[1],
    ) => Promise<Result<unknown>>
  >("read-json-file");
export const readJsonFileSyncInjectable =
  getSynchronousSharedFunction<(path: string) => Result<unknown>>("read-json-file-sync");
export const readYamlFileInjectable =
  getSharedFunction<(path: string) => Promise<Result<unknown>>>("read-yaml-file");

// Writing

export type WriteFileOptions = {
  readonly encoding?: Encoding | undefined;
  /** The file's permissions. Without them an existing file keeps its own. */
  readonly mode?: number | undefined;
  /** The text that was changed, or "" of a new file. If the file has another by now, nothing is written: "ESTALE". */
  readonly replaces?: string | undefined;
};

/**
 * Makes the folder if there is none, then puts the whole content in the place of the old one. Whatever
 * happens, be it a crash or a full disk, the file holds the one or the other.
 */
export const writeFileAtomicallyInjectionToken =
  getServiceInjectionToken<
    (path: string, content: string | Uint8Array, options?: WriteFileOptions) => Promise<FileResult>
  >("write-file-atomically");
export const writeFileAtomicallyInjectable = getSharedFunction(
  "write-file-atomically",
  writeFileAtomicallyInjectionToken,
);

/** Writes of one path run one after the other, and only where the text differs. */
export const writeFileAtomicallyIfChangedInjectionToken = getServiceInjectionToken<
  (
    path: string,
    content: string,
    options?: WriteFileOptions & { readonly signal?: AbortSignal | undefined },
  ) => Promise<FileResult>
>("write-file-atomically-if-changed");
export const writeFileAtomicallyIfChangedInjectable = getSharedFunction(
  "write-file-atomically-if-changed",
  writeFileAtomicallyIfChangedInjectionToken,
);

type WriteJsonOptions = NonNullable<Parameters<typeof json.stringify>[1]>;

/** Indented by 2 unless `space` says otherwise. */
export const writeJsonFileInjectable =
  getSharedFunction<
    (
      path: string,
      value: unknown,
      options?: WriteFileOptions & WriteJsonOptions & { readonly newLineInTheEnd?: boolean },
    ) => Promise<Result<undefined>>
  >("write-json-file");
export const writeYamlFileInjectable =
  getSharedFunction<
    (
      path: string,
      value: unknown,
      options?: Parameters<typeof yaml.stringify>[1],
    ) => Promise<Result<undefined>>
  >("write-yaml-file");

export const writeFileSyncInjectable =
  getSynchronousSharedFunction<(path: string, content: string) => FileResult>("write-file-sync");
export const writeJsonFileSyncInjectable =
  getSynchronousSharedFunction<
    (path: string, value: unknown, options?: WriteJsonOptions) => Result<undefined>
  >("write-json-file-sync");

// Changing files and folders

/** Makes the folders above too. A folder that is there already is no failure. */
export const ensureDirectoryInjectable =
  getSharedFunction<
    (
      path: string,
      options?: { readonly mode?: number; readonly recursive?: boolean },
    ) => Promise<FileResult>
  >("ensure-directory");
export const ensureDirectorySyncInjectable =
  getSynchronousSharedFunction<
    (path: string, options?: { readonly mode?: number; readonly recursive?: boolean }) => FileResult
  >("ensure-directory-sync");

/** Removes a folder with everything in it. A missing path is no failure. */
export const removePathInjectable = getSharedFunction<ForPath>("remove-path");
export const removePathSyncInjectable =
  getSynchronousSharedFunction<ForPathSync>("remove-path-sync");

export const unlinkInjectionToken = getServiceInjectionToken<ForPath>("unlink");
export const unlinkInjectable = getSharedFunction("unlink", unlinkInjectionToken);
export const unlinkSyncInjectable = getSynchronousSharedFunction<ForPathSync>("unlink-sync");

export const removeFileIfExistsInjectionToken =
  getServiceInjectionToken<ForPath>("remove-file-if-exists");
export const removeFileIfExistsInjectable = getSharedFunction(
  "remove-file-if-exists",
  removeFileIfExistsInjectionToken,
);

export const changeModeInjectable =
  getSharedFunction<(path: string, mode: number) => Promise<FileResult>>("change-mode");
export const changeModeSyncInjectable =
  getSynchronousSharedFunction<(path: string, mode: number) => FileResult>("change-mode-sync");

type LinkType = "file" | "dir" | "junction";

export const symlinkInjectable =
  getSharedFunction<(target: string, path: string, type?: LinkType) => Promise<FileResult>>(
    "symlink",
  );
export const symlinkSyncInjectable =
  getSynchronousSharedFunction<(target: string, path: string, type?: LinkType) => FileResult>(
    "symlink-sync",
  );

/** Copies one file, in the place of one that is there already. */
export const copyFileInjectable = getSharedFunction<FromTo>("copy-file");
export const copyFileSyncInjectable =
  getSynchronousSharedFunction<(source: string, destination: string) => FileResult>(
    "copy-file-sync",
  );

type OddFile = "ignore" | "fail";

export type CopyOptions = {
  readonly overwrite?: boolean;
  /** Without `overwrite`, a file that is there already is left alone, or with this a failure. */
  readonly errorOnExist?: boolean;
  readonly preserveTimestamps?: boolean;
  /** Copies what links lead to, in place of the links. */
  readonly dereference?: boolean;
  /** Whether to copy a file, or a folder with all that is in it. Functions don't cross: only in main. */
  readonly filter?: (source: string, destination: string) => boolean | Promise<boolean>;
  /** "ignore" unless given. */
  readonly onFifoInSource?: OddFile;
  readonly onSocketInSource?: OddFile;
  readonly onUnknownInSource?: OddFile;
};

/** Copies a file, or a folder with all that is in it. */
export const copyInjectable = getSharedFunction<FromTo<CopyOptions>>("copy");

/** Also moves to other disks. */
export const moveInjectable =
  getSharedFunction<FromTo<{ readonly overwrite?: boolean; readonly dereference?: boolean }>>(
    "move",
  );

/** Replaces what is there unless `overwrite` is false. */
export const renameInjectable =
  getSharedFunction<FromTo<{ readonly overwrite?: boolean }>>("rename");
export const renameSyncInjectable =
  getSynchronousSharedFunction<
    (source: string, destination: string, options?: { readonly replace?: boolean }) => FileResult
  >("rename-sync");

/**
 * Gives what lies at a path another name, if there is anything. For files that can't be read: users may want
 * them back. In main it is done when the function returns, also as the process ends.
 */
export const putAsideInjectable = getSharedFunction<ForPath>("put-aside");

/** A function for files that got another name: where the new one is there already, the old one goes. */
export const tryMoveFileOrRemoveInjectable = getSharedFunction<FromTo>("try-move-file-or-remove");

/** Unpacks into the folder that holds the archive, unless `cwd` names another. */
export const extractTarInjectable =
  getSharedFunction<
    (path: string, options?: { readonly cwd?: string }) => Promise<Result<undefined>>
  >("extract-tar");

// Open files. Whoever opens one closes it.

export const openInjectable =
  getSharedFunction<
    (
      path: string,
      options?: { readonly flags?: string; readonly mode?: number },
    ) => Promise<FileResult<number>>
  >("open");
export const openSyncInjectable =
  getSynchronousSharedFunction<(path: string, flags?: string, mode?: number) => FileResult<number>>(
    "open-sync",
  );
export const closeInjectable =
  getSharedFunction<(descriptor: number) => Promise<FileResult>>("close");
export const closeSyncInjectable =
  getSynchronousSharedFunction<(descriptor: number) => FileResult>("close-sync");

/** Writes all bytes where the last write ended. */
export const writeInjectable =
  getSharedFunction<(descriptor: number, bytes: Uint8Array) => Promise<FileResult>>("write");

type Times = { readonly fd: number; readonly atime: Date; readonly mtime: Date };

export const changeFileSystemTimesInjectable = getSharedFunction<
  (times: Times) => Promise<FileResult>
>("change-file-system-times");
export const changeFileSystemTimesSyncInjectable = getSynchronousSharedFunction<
  (times: Times) => FileResult
>("change-file-system-times-sync");

// Watching

export type WatchOptions = {
  /** How many folders below the path are watched, 0 for the folder itself. All unless given. */
  readonly depth?: number;
  /** True unless given. */
  readonly followSymlinks?: boolean;
  /** Tells nothing of what is there at the start. */
  readonly ignoreInitial?: boolean;
  readonly ignorePermissionErrors?: boolean;
  readonly usePolling?: boolean;
  /** Tells of a file only once its size has stood still. In milliseconds. */
  readonly awaitWriteFinish?: {
    readonly stabilityThreshold?: number;
    readonly pollInterval?: number;
  };
  /** Tells of a file as changed that is removed and made again within so many milliseconds. */
  readonly atomic?: number | boolean;
  /** Gives the stats with every event of a file that is there. */
  readonly alwaysStat?: boolean;
};

export type WatcherEvents = {
  readonly [event in "add" | "addDir" | "change" | "unlink" | "unlinkDir"]: readonly [
    path: string,
    stats?: FileStats | undefined,
  ];
} & { readonly error: readonly [error: Error]; readonly ready: readonly [] };

export type Watcher = {
  /** What is there when the watching starts is told as added, before "ready". */
  readonly on: <Name extends keyof WatcherEvents>(
    event: Name,
    listener: (...args: WatcherEvents[Name]) => void,
  ) => Disposer;
  readonly close: () => Promise<void>;
};

/** Watchers that are still open when the application closes are closed then. */
export const watchInjectable =
  getLocalFunction<(paths: string | readonly string[], options?: WatchOptions) => Watcher>("watch");
