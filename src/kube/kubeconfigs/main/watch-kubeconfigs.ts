/*
 * Follows one path, be it a file or a folder, and offers the contexts found there as computed
 * lists that change with the disk. Both a first scan and the events of the watcher lead to the
 * same reading step, which keeps one map of contexts for each file and lets only the latest
 * reading of a file count. Three maps with the file path as key share the state: contexts,
 * problems and readings. One abort signal ends the readings and the watcher together.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import {
  getBasenameOfPathInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  logDebugInjectionToken,
  logErrorInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  type FileStats,
  readDirectoryNamesInjectable,
  statInjectable,
  waitForPathInjectable,
  watchInjectable,
} from "#storage/file-system/contracts.ts";
import type { LocalKubeconfigContext, UnreadableKubeconfig } from "../contracts.ts";
import { type ContextsOfFile, readKubeconfigFileInjectable } from "./read-kubeconfig-file.ts";

const megabyte = 1024 * 1024;
/**
 * For a file in a folder the limit is 2 * 1024 * 1024 = 2,097,152 bytes, for a file that was named
 * by itself 16,777,216.
 */
const folderLimits = { depth: 0, maxAllowedFileReadSize: 2 * megabyte };
const fileLimits = { depth: 1, maxAllowedFileReadSize: 16 * megabyte };

/** What programs leave beside kubeconfigs while they work on them. */
const ignoreGlobs = [
  { glob: "*.lock", matches: /\.lock$/ },
  { glob: "*.swp", matches: /\.swp$/ },
  { glob: "*~", matches: /~$/ },
  { glob: "*.bak", matches: /\.bak$/ },
  { glob: ".DS_Store", matches: /^\.DS_Store$/ },
];

export type WatchedKubeconfigs = {
  /** File after file in the order in which they were first seen. */
  readonly source: IComputedValue<readonly LocalKubeconfigContext[]>;
  readonly unreadable: IComputedValue<readonly UnreadableKubeconfig[]>;
  readonly cleanup: () => void;
};

/**
 * Follows the contexts of a kubeconfig, or of all kubeconfigs that lie directly in a folder. A path where
 * there is nothing yet is watched as soon as there is.
 */
export const watchKubeconfigsInjectable = make("watch-kubeconfigs", (di) => {
  const stat = di.inject(statInjectable);
  const waitForPath = di.inject(waitForPathInjectable);
  const watch = di.inject(watchInjectable);
  const readKubeconfigFile = di.inject(readKubeconfigFileInjectable);
  const readDirectoryNames = di.inject(readDirectoryNamesInjectable);
  const joinPaths = di.inject(joinPathsInjectionToken);
  const getBasename = di.inject(getBasenameOfPathInjectionToken);
  const logDebug = di.inject(logDebugInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);
  const logError = di.inject(logErrorInjectionToken);

  return (watchedPath: string): WatchedKubeconfigs => {
    const ending = new AbortController();
    // A key that is set again keeps its place in the map, so a file that changes doesn't move
    // within the list.
    const files = observable.map<string, ContextsOfFile>([], { deep: false });
    const unreadable = observable.map<string, readonly UnreadableKubeconfig[]>([], { deep: false });
    /** The latest reading of each file, and of which state of it. */
    const reads = new Map<
      string,
      { readonly abort: () => void; readonly mtimeMs: number | undefined }
    >();

    // Starts a reading and doesn't wait for it. It takes the place of any earlier reading of the
    // same file.
    const read = (filePath: string, stats: FileStats | undefined, limit: number) => {
      // Who reads a pipe waits for somebody to write, and few can wait at a time.
      if (stats && stats.kind !== "file") {
        logDebug(`ignoring '${filePath}', which is a ${stats.kind}`);

        return;
      }

      // The map of an earlier reading is used again, so the contexts stay visible until the new
      // reading replaces them, or for good if it fails.
      const source = files.get(filePath) ?? observable.map([], { deep: false });
      const reading = new AbortController();
      // Without this a slow older reading could finish last and put outdated contexts over the
      // newer ones.
      reads.get(filePath)?.abort();
      reads.set(filePath, { abort: () => reading.abort(), mtimeMs: stats?.mtimeMs });
      runInAction(() => files.set(filePath, source));

      // Either a newer reading of this file or the end of the whole watch calls this one off.
      const signal = AbortSignal.any([reading.signal, ending.signal]);
      void readKubeconfigFile({
        filePath,
        source,
        stats,
        maxAllowedFileReadSize: limit,
        signal,
      }).then((found) => {
        // An outdated reading returns an empty list, which would wipe the problems that a newer
        // one has found.
        if (!signal.aborted) {
          runInAction(() => unreadable.set(filePath, found));
        }
      });
    };

    // The reading is called off before the entries go. If it went on, it would afterwards set
    // problems for a file that is no longer there.
    const forget = (filePath: string) => {
      reads.get(filePath)?.abort();
      reads.delete(filePath);
      runInAction(() => {
        files.delete(filePath);
        unreadable.delete(filePath);
      });
    };

    // Runs once for each life of the path: at first, and again after a watched folder was removed.
    const start = async (): Promise<void> => {
      await waitForPath(watchedPath);
      const stats = await stat(watchedPath);

      if (!stats.isOk) {
        logWarning(`failed to start watching changes: ${formatUnknownError(stats.error)}`);

        return;
      }

      // The cleanup may have come during either wait above, and then no watcher is to be opened
      // any more.
      if (ending.signal.aborted) {
        return;
      }

      const isFolder = stats.value.kind === "directory";
      const { depth, maxAllowedFileReadSize } = isFolder ? folderLimits : fileLimits;

      const watcher = watch(watchedPath, {
        depth,
        followSymlinks: true,
        ignorePermissionErrors: true,
        usePolling: false,
        awaitWriteFinish: { pollInterval: 100, stabilityThreshold: 1000 },
        atomic: 150,
        alwaysStat: true,
      });
      onAbort(ending.signal, watcher.close);

      const add = (filePath: string, fileStats: FileStats | undefined) => {
        const name = getBasename(filePath);
        // The globs count only within a folder. A file such as "dev.bak" that the user has named
        // by itself is read.
        const ignored = isFolder && ignoreGlobs.find(({ matches }) => matches.test(name));

        if (ignored) {
          // Nothing is entered in the readings here, and by that the handler of changes knows an
          // ignored file later on.
          logDebug(`ignoring '${filePath}' due to ignore glob: ${ignored.glob}`);
        } else if (!fileStats || reads.get(filePath)?.mtimeMs !== fileStats.mtimeMs) {
          // The first scan and the watcher's own event usually both report a file. If the scan has
          // read it with mtimeMs 1000 and the event says 1000 too, the second is skipped; with
          // 2000 it is read again. Without stats there is nothing to compare, so it is read.
          read(filePath, fileStats, maxAllowedFileReadSize);
        }
      };

      watcher.on("add", add);

      watcher.on("change", (filePath, fileStats) => {
        if (reads.has(filePath)) {
          read(filePath, fileStats, maxAllowedFileReadSize);
        } else {
          logDebug(
            `'${filePath}' that should have been previously ignored has changed. Doing nothing`,
          );
        }
      });

      watcher.on("unlink", forget);

      watcher.on("unlinkDir", (path) => {
        // A watcher sees nothing of the files in a folder that is made anew.
        if (path === watchedPath) {
          // The keys are copied first, as forgetting deletes from the map. One action around all
          // of it lets observers see the files go at once.
          runInAction(() => [...files.keys()].forEach(forget));
          // The old watcher is closed before a new start, which then waits until the path exists
          // again and may find a file where a folder was.
          void watcher.close().then(start);
        }
      });

      watcher.on("error", (error) =>
        logError(`watching file/folder failed: ${formatUnknownError(error)}`, {
          filePath: watchedPath,
        }),
      );

      // The watcher waits whether somebody still writes. Users see at once what has been there before.
      const names = isFolder ? await readDirectoryNames(watchedPath) : result.ok([""]);

      // A lone file is listed as one empty name, which stands for the watched path itself. If the
      // folder can't be listed, nothing is added here and the files are left to the watcher's
      // events.
      for (const name of names.isOk ? names.value : []) {
        const filePath = name ? joinPaths(watchedPath, name) : watchedPath;
        const found = await stat(filePath);

        // Folders, pipes and whatever can't be examined are passed over.
        if (found.isOk && found.value.kind === "file") {
          add(filePath, found.value);
        }
      }
    };

    void start();

    // Returned before anything has been read, so both lists are empty at first and fill up later.
    return {
      source: computed(() => [...files.values()].flatMap((contexts) => [...contexts.values()])),
      unreadable: computed(() => [...unreadable.values()].flat()),
      cleanup: () => ending.abort(),
    };
  };
});
