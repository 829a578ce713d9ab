import { readdir, readFile, realpath, stat } from "node:fs/promises";
import { join, posix, relative, sep } from "node:path";
import { pipeline } from "node:stream";
import { buffer } from "node:stream/consumers";
import { createGunzip } from "node:zlib";
import { sumBy } from "es-toolkit";
import { extract } from "tar-stream";
import { findPictures, isTextOfPackage, type PackageSource } from "./read-package.ts";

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

/** Reads the wanted files of an archive of npm, as far as there is room for them. It has no links. */
const unpack = async (archive: Uint8Array, isWanted: (path: string) => boolean, room: number) => {
  const files = new Map<string, Uint8Array>();
  const entries = extract();
  // In large pieces, or main would do little else for a while.
  const unpacking = createGunzip({ chunkSize: 1_000_000 });
  let size = 0;
  let kept = 0;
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
    const { type, size: sizeOfFile = 0 } = entry.header;

    if (
      type === "file" &&
      sizeOfFile <= Math.min(largestFile, room - kept) &&
      !files.has(path) &&
      isWanted(path)
    ) {
      kept += sizeOfFile;
      files.set(path, await buffer(entry));
    } else {
      entry.resume();
    }
  }

  return files;
};

const createSourceOf = (files: ReadonlyMap<string, Uint8Array>): PackageSource => ({
  directoryPath: undefined,
  names: async () => [...files.keys()].filter((path) => !path.includes("/")),
  read: async (path) => {
    const file = files.get(path);

    if (!file) {
      throw new Error(`The package has no file "${path}".`);
    }

    return file;
  },
});

const getSize = (files: ReadonlyMap<string, Uint8Array>) =>
  sumBy([...files.values()], ({ length }) => length);

/** Reads an archive of npm, of which it keeps the texts about the package and the pictures that these show. */
export const createArchiveSource = async (
  archive: Uint8Array,
  /** In bytes. */
  room: number,
): Promise<{ readonly source: PackageSource; readonly size: number }> => {
  const texts = await unpack(archive, isTextOfPackage, room);
  const shown = await findPictures(createSourceOf(texts));
  const pictures = await unpack(archive, (path) => shown.has(path), room - getSize(texts));
  const files = new Map([...texts, ...pictures]);

  return { source: createSourceOf(files), size: getSize(files) };
};
