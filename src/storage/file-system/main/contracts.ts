import * as nodeFs from "node:fs";
import { createRequire } from "node:module";
import type { Container } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";

/** The operating system's file functions. */
export type FileSystem = typeof nodeFs;

/** Whatever this package does with files goes through here, so that a test can put others in their place. */
export const fsInjectable = getInjectable<FileSystem>({
  id: "fs",
  causesSideEffects: true,
  instantiate: () => nodeFs,
});

// For tests

/** A new, empty file system in memory. Its callbacks are called at once. */
export const getOverrideForFs = (): FileSystem => {
  // Not imported, so that it stays out of what users get.
  const { createFsFromVolume, Volume } = createRequire(`${process.cwd()}/`)("memfs");
  const fs: Record<string, (...args: readonly unknown[]) => unknown> = createFsFromVolume(
    new Volume(),
  );

  const withCallback =
    (run: (...args: readonly unknown[]) => unknown) =>
    (...args: readonly unknown[]) => {
      const callback = args.at(-1) as (error: unknown, outcome?: unknown) => void;
      const outcome = withTryForResult(run)(...args.slice(0, -1)) as Result<unknown>;

      return outcome.isOk ? callback(null, outcome.value) : callback(outcome.error);
    };

  const inMemory = Object.entries(fs).map(([name, run]) => {
    const runAtOnce = fs[`${name}Sync`];

    return [name, runAtOnce ? withCallback(runAtOnce) : run];
  });

  return Object.fromEntries(inMemory);
};

export const overrideFsInjectable = (di: Container, fs: FileSystem): void =>
  di.earlyOverride(fsInjectable, () => fs);

/** Lists the files that get a new content, each time they do. */
export const recordFileWrites = (
  fs: FileSystem,
): {
  readonly fs: FileSystem;
  readonly writtenPaths: readonly string[];
  readonly clear: () => void;
} => {
  const writtenPaths: string[] = [];

  // Files are written beside their place first.
  const rename = (
    source: nodeFs.PathLike,
    path: nodeFs.PathLike,
    callback: nodeFs.NoParamCallback,
  ) => {
    writtenPaths.push(String(path));
    fs.rename(source, path, callback);
  };

  return {
    fs: { ...fs, rename: rename as typeof fs.rename },
    writtenPaths,
    clear: () => writtenPaths.splice(0),
  };
};
