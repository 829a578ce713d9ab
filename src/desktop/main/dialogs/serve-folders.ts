import type { Dirent } from "node:fs";
import { mkdir, readdir, stat } from "node:fs/promises";
import { homedir } from "node:os";
import { basename, dirname, join, resolve } from "node:path";
import { limitAsync } from "es-toolkit";
import type { Services } from "../../connection/services.ts";
import {
  createFolderName,
  type Folder,
  type FolderEntry,
  listFolderName,
  type PathRequest,
} from "../../dialogs/requests.ts";

const codeOf = (error: unknown) => (error as NodeJS.ErrnoException).code ?? "";

/** Says to the user what went wrong with a path. */
const explain = (path: string, error: unknown) => {
  const messages: Readonly<Record<string, string>> = {
    ENOENT: `“${path}” does not exist.`,
    ENOTDIR: `“${path}” does not exist.`,
    EACCES: `You have no permission for “${path}”.`,
    EPERM: `You have no permission for “${path}”.`,
    EEXIST: `“${path}” exists already.`,
  };

  return new Error(messages[codeOf(error)] ?? String(error), { cause: error });
};

const readEntry = async (folder: string, entry: Dirent): Promise<FolderEntry> => {
  // Fails for links that lead nowhere, and for everything in folders that may only be listed.
  const stats = await stat(join(folder, entry.name)).catch(() => undefined);

  return {
    name: entry.name,
    isFolder: (stats ?? entry).isDirectory(),
    size: stats?.size,
    changedAt: stats?.mtime,
  };
};

const listFolder = async ({ path, from = "", isNew }: PathRequest): Promise<Folder> => {
  const asked = resolve(homedir(), from, path.replace(/^~(?=\/|$)/, homedir()));

  try {
    const isFolder = await stat(asked).then(
      (stats) => stats.isDirectory(),
      (error) => {
        if (isNew && codeOf(error) === "ENOENT") {
          return false;
        }

        throw error;
      },
    );
    const folder = isFolder ? asked : dirname(asked);
    const read = await readdir(folder, { withFileTypes: true });
    // Everything else that main does with files would wait behind the entries of a large folder.
    const readEntryInTurn = limitAsync(readEntry, 16);
    const entries = await Promise.all(read.map((entry) => readEntryInTurn(folder, entry)));
    const { compare } = new Intl.Collator(undefined, { numeric: true });

    return {
      path: folder,
      entries: entries.toSorted(
        (a, b) => Number(b.isFolder) - Number(a.isFolder) || compare(a.name, b.name),
      ),
      file: isFolder ? undefined : basename(asked),
    };
  } catch (error) {
    throw explain(asked, error);
  }
};

const createFolder = async (path: string) => {
  try {
    await mkdir(path);
  } catch (error) {
    throw explain(path, error);
  }
};

/** Lets pages see and create folders, which their open and save dialogs need. */
export const serveFolders = <Sender>(services: Services<Sender>): void => {
  services.onRequest(listFolderName, (request) => listFolder(request as PathRequest));
  services.onRequest(createFolderName, (path) => createFolder(path as string));
};
