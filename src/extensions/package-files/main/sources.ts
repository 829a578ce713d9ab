import { readdir, readFile, realpath, stat } from "node:fs/promises";
import { join, posix, relative, sep } from "node:path";
import { pipeline } from "node:stream";
import { buffer } from "node:stream/consumers";
import { createGunzip } from "node:zlib";
import { extract } from "tar-stream";
import { getImageType, type PackageSource } from "./read-package.ts";

const largestFile = 5_000_000;
const largestPackage = 300_000_000;

/** Reads what lies in the folder itself, and not what links in it lead to. */
export const createFolderSource = (directoryPath: string): PackageSource => ({
  directoryPath,
  names: () => readdir(directoryPath),
  read: async (path) => {
    const folder = await realpath(directoryPath);
    const file = await realpath(join(folder, path));
    const way = relative(folder, file);
    const { size } = await stat(file);

    if (way === ".." || way.startsWith(`..${sep}`) || join(folder, way) !== file) {
      throw new Error(`"${path}" does not lie in the package.`);
    }

    if (size > largestFile) {
      throw new Error(`"${path}" is too large.`);
    }

    return readFile(file);
  },
});

/** Reads an archive of npm, of which it keeps texts about the package and pictures. It has no links. */
export const createArchiveSource = async (archive: Uint8Array): Promise<PackageSource> => {
  const files = new Map<string, Uint8Array>();
  const entries = extract();
  const unpacking = createGunzip();
  let size = 0;
  unpacking.on("data", ({ length }: Buffer) => {
    size += length;

    if (size > largestPackage) {
      unpacking.destroy(new Error("The package is too large."));
    }
  });
  // An error of any of them is thrown where the entries are read.
  pipeline(unpacking, entries, () => {});
  unpacking.end(archive);

  for await (const entry of entries) {
    // Whatever the outermost folder is called.
    const path = posix.normalize(entry.header.name).replace(/^[^/]+\//, "");
    const isWanted =
      entry.header.type === "file" &&
      (entry.header.size ?? 0) <= largestFile &&
      (getImageType(path) !== undefined || /^[^/]+$/.test(path));

    if (isWanted) {
      files.set(path, await buffer(entry));
    } else {
      entry.resume();
    }
  }

  return {
    directoryPath: undefined,
    names: async () => [...files.keys()].filter((path) => !path.includes("/")),
    read: async (path) => {
      const file = files.get(path);

      if (!file) {
        throw new Error(`The package has no file "${path}".`);
      }

      return file;
    },
  };
};
