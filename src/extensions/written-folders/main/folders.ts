/*
 * Writes folders so that readers don't meet half-written files. Texts first go to an unfinished
 * folder with a random name, and renaming then puts them in place. `writeWholeFolder` exchanges
 * the folder itself, while `updateFolder` keeps it and exchanges only the files that differ. Both
 * reject on failure; the implementations at the end turn that into a result with a message.
 */
import { randomUUID } from "node:crypto";
import { mkdir, readdir, readFile, rename, rm, stat, writeFile } from "node:fs/promises";
import { dirname, join } from "node:path";
import { implement } from "#core/shared-functions/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import {
  updateFolderInjectable,
  type WrittenFiles,
  writeWholeFolderInjectable,
} from "../contracts.ts";

/**
 * Makes the folders above each file first, as paths may contain some. This also makes `directory`
 * itself.
 */
const writeFiles = (directory: string, files: WrittenFiles) =>
  Promise.all(
    Object.entries(files).map(async ([path, text]) => {
      const file = join(directory, path);
      await mkdir(dirname(file), { recursive: true });
      await writeFile(file, text);
    }),
  );

/**
 * Keeps the files whose text on disk differs. One that can't be read counts as changed: if only
 * `a.md` is there with its text, asking for `a.md` and `b.md` gives just `b.md`.
 */
const getChanged = async (directory: string, files: WrittenFiles): Promise<WrittenFiles> => {
  const entries = await Promise.all(
    Object.entries(files).map(async ([path, text]) => {
      const written = await readFile(join(directory, path), "utf8").catch(() => undefined);

      return written === text ? [] : [[path, text] as const];
    }),
  );

  return Object.fromEntries(entries.flat());
};

/** Also whether nothing else is in it. */
const holdsJust = async (directory: string, files: WrittenFiles) => {
  const found = await readdir(directory, { recursive: true, withFileTypes: true }).catch(() => []);

  // The count rules out further files: with three on disk and two asked for, no text is even
  // compared. Folders aren't counted.
  return (
    found.filter((entry) => !entry.isDirectory()).length === Object.keys(files).length &&
    Object.keys(await getChanged(directory, files)).length === 0
  );
};

/**
 * Whatever makes `stat` fail counts as not there.
 */
const exists = (path: string) =>
  stat(path).then(
    () => true,
    () => false,
  );

export const writeWholeFolder = async ({
  directory,
  files,
  replaces,
}: {
  readonly directory: string;
  readonly files: WrittenFiles;
  readonly replaces: boolean;
}): Promise<undefined> => {
  // Spares readers the exchange when nothing would change.
  if (replaces && (await holdsJust(directory, files))) {
    return;
  }

  if (!replaces && (await exists(directory))) {
    throw new Error(`EEXIST: file already exists, '${directory}'`);
  }

  // Both are siblings of the folder, because a rename can't cross file systems.
  const unfinished = `${directory}-being-written-${randomUUID()}`;
  const former = `${directory}-former-${randomUUID()}`;

  try {
    await writeFiles(unfinished, files);

    if (await exists(directory)) {
      // Has to move away first: a rename doesn't replace a folder that has files in it.
      await rename(directory, former);
    }

    await rename(unfinished, directory).catch(async (error) => {
      // Puts the older folder back. If there was none, this rename fails too, which is ignored so
      // that the first error is the one reported.
      await rename(former, directory).catch(() => {});
      throw error;
    });
  } finally {
    // After a success this path is already gone, which `force` allows.
    await rm(unfinished, { recursive: true, force: true });
    await rm(former, { recursive: true, force: true });
  }
};

export const updateFolder = async ({
  directory,
  files: { ...files },
  last,
}: {
  readonly directory: string;
  readonly files: WrittenFiles;
  readonly last: string;
}): Promise<undefined> => {
  // Compared before anything is written, so a second call with the same files replaces none.
  const changed = await getChanged(directory, files);
  const { [last]: lastText, ...others } = changed;
  // A reader sees each file whole, before or after.
  const replaceFiles = async (texts: WrittenFiles) => {
    // Lies inside the folder, so it is on the same file system and needs no access to the parent.
    const unfinished = join(directory, `.being-written-${randomUUID()}`);

    try {
      await writeFiles(unfinished, texts);

      for (const path of Object.keys(texts)) {
        // Takes the place of an older file in one step.
        await rename(join(unfinished, path), join(directory, path));
      }
    } finally {
      await rm(unfinished, { recursive: true, force: true });
    }
  };

  await mkdir(directory, { recursive: true });

  if (Object.keys(others).length > 0) {
    await replaceFiles(others);
  }

  // Undefined when the last file already has its text.
  if (lastText !== undefined) {
    await replaceFiles({ [last]: lastText });
  }

  // Comes after the last file, whose older text may still lead to files that go now.
  for (const name of await readdir(directory)) {
    if (!(name in files)) {
      await rm(join(directory, name), { recursive: true, force: true });
    }
  }
};

/**
 * Callers of the shared functions get a plain message in place of the error that was thrown.
 */
const failWithMessage = <Request>(write: (request: Request) => Promise<undefined>) => {
  const tryWriting = withTryForResult(write);

  return async (request: Request) => {
    const written = await tryWriting(request);

    return written.isOk ? written : result.error({ message: formatUnknownError(written.error) });
  };
};

export const writeWholeFolderImplementation = implement(writeWholeFolderInjectable, () =>
  failWithMessage(writeWholeFolder),
);

export const updateFolderImplementation = implement(updateFolderInjectable, () =>
  failWithMessage(updateFolder),
);
