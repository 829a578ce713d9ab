/*
 * Unpacks a tar archive into a folder, by default the one it lies in. Entries are taken one after
 * the other: folders and files are written at once, while links are only gathered, and made in
 * their order at the end. Names and link targets outside the folder throw, which ends the
 * extraction but leaves what was already unpacked.
 */
import { createWriteStream } from "node:fs";
import { link, mkdir, realpath, rm, symlink } from "node:fs/promises";
import { dirname, join, relative, resolve } from "node:path";
import { pipeline } from "node:stream/promises";
import { isLogicalChildPathInjectionToken } from "#core/basics/contracts.ts";
import { entriesOf } from "#core/utilities/main/tar.ts";
import { extractTarInjectable } from "../contracts.ts";
import { implementByFs } from "./implement-by-fs.ts";

export const extractTarImplementation = implementByFs(extractTarInjectable, (_fs, di) => {
  const isLogicalChildPath = di.inject(isLogicalChildPathInjectionToken);

  return async (path, { cwd = dirname(path) } = {}) => {
    await mkdir(cwd, { recursive: true });
    const folder = await realpath(cwd);
    const links: (() => Promise<void>)[] = [];

    /** Archives come from anywhere, and must not reach beyond the folder. */
    const within = (wanted: string) => {
      if (wanted !== folder && !isLogicalChildPath(folder, wanted)) {
        throw new Error(`"${path}" holds "${wanted}", which lies outside of "${folder}"`);
      }

      return wanted;
    };

    for await (const entry of entriesOf(path)) {
      const { name, type, mode = 0o644, linkname } = entry.header;
      const target = within(join(folder, name));

      if (type === "directory") {
        await mkdir(target, { recursive: true });
      } else {
        await mkdir(dirname(target), { recursive: true });
        // Clears away an earlier file or link, as "wx" below refuses a path that exists. A folder
        // in its place makes this fail.
        await rm(target, { force: true });
      }

      if (type === "file") {
        await pipeline(entry, createWriteStream(target, { flags: "wx", mode: mode & 0o777 }));
        continue;
      }

      if (type === "link" && linkname) {
        // Hard links name their target from the root of the archive, symbolic ones from their own
        // folder: "tool" in "package/link" means "package/tool".
        const other = within(join(folder, linkname));
        links.push(async () => link(await realpath(other), target));
      }

      if (type === "symlink" && linkname) {
        const other = within(resolve(dirname(target), linkname));
        // Written from where it truly lies: on a way that leads through other links, ".." is elsewhere.
        links.push(async () =>
          symlink(relative(await realpath(dirname(target)), other) || ".", target),
        );
      }

      // An entry that nobody reads has to be drained, or the next one would not come.
      entry.resume();
    }

    // Last, so that nothing is written through them.
    for (const create of links) {
      await create();
    }
  };
});
