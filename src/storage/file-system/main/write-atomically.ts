import { dirname, resolve } from "node:path";
import { promisify } from "node:util";
import type { ErrnoException } from "#core/utilities/errors/errors.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { WriteFileOptions } from "../contracts.ts";
import type { FileSystem } from "./contracts.ts";
import { createFileError, unlessMissing } from "./file-errors.ts";
import { syncFolders, syncPathSync } from "./sync-path.ts";
import { asErrorOf, createTemporaryPath, putInPlace } from "./temporary-files.ts";

const folderMode = 0o755;
/** Of a new file, less what the user's mask takes away. */
const fileMode = 0o666;

/**
 * Puts a new content in the place of a file's old one. The file holds one of them as a whole at every
 * instant: the new one is written beside it, and has reached the disk before it takes the file's name.
 */
export const writeAtomically = async (
  fs: FileSystem,
  path: string,
  content: string | Uint8Array,
  { encoding = "utf-8", mode: wantedMode, replaces }: WriteFileOptions = {},
): Promise<void> => {
  const target = await followLinks(fs, resolve(path));
  const folder = dirname(target);
  const firstNewFolder = await promisify(fs.mkdir)(folder, { recursive: true, mode: folderMode });
  const existing = await promisify(fs.stat)(target).catch(unlessMissing);
  const mode = wantedMode ?? existing?.mode;

  const makeFile = async (temporary: string) => {
    await promisify(fs.writeFile)(temporary, content, {
      encoding,
      mode: mode ?? fileMode,
      flag: "wx",
      flush: true,
    });

    if (existing) {
      // Mostly it is the user's anyway, and if not, only the administrator may give it back.
      await promisify(fs.chown)(temporary, existing.uid, existing.gid).catch(noop);
    }

    if (mode !== undefined) {
      await promisify(fs.chmod)(temporary, mode);
    }

    // As late as possible: other programs write these files, too.
    if (replaces !== undefined && (await readText(fs, target)) !== replaces) {
      throw createFileError("ESTALE", target, "Somebody else has changed the file");
    }
  };

  try {
    await putInPlace(fs, target, makeFile);
  } catch (error) {
    if (!existing?.isFile() || !isRefusal(error)) {
      throw error;
    }

    writeInPlace(fs, target, content, encoding);
  }

  await syncFolders(fs, folder, firstNewFolder);
};

const readText = async (fs: FileSystem, path: string) =>
  (await promisify(fs.readFile)(path).catch(unlessMissing))?.toString() ?? "";

/** As `writeAtomically`, for who can't wait. */
export const writeAtomicallySync = (fs: FileSystem, path: string, content: string): void => {
  const target = followLinksSync(fs, resolve(path));
  const folder = dirname(target);
  fs.mkdirSync(folder, { recursive: true, mode: folderMode });
  const existing = fs.statSync(target, { throwIfNoEntry: false });
  const temporary = createTemporaryPath(folder);

  try {
    fs.writeFileSync(temporary, content, {
      mode: existing?.mode ?? fileMode,
      flag: "wx",
      flush: true,
    });

    if (existing) {
      withTryForResult(fs.chownSync)(temporary, existing.uid, existing.gid);
      fs.chmodSync(temporary, existing.mode);
    }

    fs.renameSync(temporary, target);
  } catch (error) {
    fs.rmSync(temporary, { force: true });

    if (existing && isRefusal(error)) {
      writeInPlace(fs, target, content);
    } else {
      throw asErrorOf(target, temporary, error);
    }
  }

  syncPathSync(fs, folder);
};

/** How systems refuse to put a file in the place of another, such as one that is mounted by itself. */
const refusals = ["EACCES", "EBUSY", "EPERM", "EROFS", "EXDEV"];

const isRefusal = (error: unknown) => refusals.includes((error as ErrnoException).code ?? "");

const writeInPlace = (
  fs: FileSystem,
  path: string,
  content: string | Uint8Array,
  encoding?: WriteFileOptions["encoding"],
) => {
  const old = fs.readFileSync(path);

  try {
    fs.writeFileSync(path, content, { encoding, flush: true });
  } catch (error) {
    fs.writeFileSync(path, old, { flush: true });
    throw asErrorOf(path, path, error);
  }
};

/** Where a path leads, also when nothing is there yet. */
const followLinks = async (fs: FileSystem, path: string): Promise<string> => {
  const existing = await promisify(fs.realpath)(path).catch(unlessMissing);

  if (existing) {
    return existing;
  }

  const linked = await promisify(fs.readlink)(path).catch(unlessMissing);

  return linked ? followLinks(fs, resolve(dirname(path), linked)) : path;
};

const followLinksSync = (fs: FileSystem, path: string): string => {
  if (fs.statSync(path, { throwIfNoEntry: false })) {
    return fs.realpathSync(path);
  }

  return fs.lstatSync(path, { throwIfNoEntry: false })
    ? followLinksSync(fs, resolve(dirname(path), fs.readlinkSync(path)))
    : path;
};
