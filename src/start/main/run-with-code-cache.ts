import {
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { constants, Script } from "node:vm";

/** By then the engine has compiled what a start needs, and the cache holds it. */
const cachingDelay = 10_000;

type Options = {
  readonly file: string;
  readonly cacheDirectory: string;
  /** Of the application: an update never meets an old cache. */
  readonly version: string;
};

/**
 * Reads and compiles a script, with what the engine compiled the last time. The function returned runs it
 * and gives what its last expression gives.
 */
export const prepareToRunWithCodeCache = ({ file, cacheDirectory, version }: Options) => {
  const { source, name } = readSource(file);
  const cacheFile = name && join(cacheDirectory, `${version}-${name}.bin`);
  const cachedData = cacheFile ? readCache(cacheFile) : undefined;

  const script = new Script(source, {
    filename: file,
    ...(cachedData ? { cachedData } : {}),
    importModuleDynamically: constants.USE_MAIN_CONTEXT_DEFAULT_LOADER,
  });

  return (): unknown => {
    if (cacheFile && (!cachedData || script.cachedDataRejected)) {
      setTimeout(() => writeCache(script, cacheDirectory, cacheFile), cachingDelay).unref();
    }

    return script.runInThisContext();
  };
};

/** A file that changes while it is read has no name, and so no cache. */
const readSource = (file: string) => {
  const before = nameOf(file);
  const source = readFileSync(file, "utf8");

  return { source, name: before === nameOf(file) ? before : undefined };
};

const nameOf = (file: string) => {
  const { size, mtimeMs } = statSync(file);

  return `${size}-${Math.round(mtimeMs)}`;
};

const readCache = (cacheFile: string) => {
  try {
    return readFileSync(cacheFile);
  } catch {
    return undefined;
  }
};

const writeCache = (script: Script, cacheDirectory: string, cacheFile: string) => {
  const temporaryFile = `${cacheFile}.${process.pid}.tmp`;

  try {
    mkdirSync(cacheDirectory, { recursive: true });
    // Flushed, since the engine crashes on a cache that a power failure left half empty, at every start.
    writeFileSync(temporaryFile, script.createCachedData(), { flush: true });
    renameSync(temporaryFile, cacheFile);

    for (const name of readdirSync(cacheDirectory)) {
      if (join(cacheDirectory, name) !== cacheFile) {
        rmSync(join(cacheDirectory, name), { recursive: true, force: true });
      }
    }
  } catch {
    // The next start compiles again, and tries to write it again.
  }
};
