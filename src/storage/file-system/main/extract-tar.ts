import { createWriteStream } from "node:fs";
import { link, mkdir, rm, symlink } from "node:fs/promises";
import { dirname, join, resolve } from "node:path";
import { pipeline } from "node:stream/promises";
import { isLogicalChildPathInjectionToken } from "#core/basics/contracts.ts";
import { entriesOf } from "#core/utilities/main/tar.ts";
import { extractTarInjectable } from "../contracts.ts";
import { implementByFs } from "./implement-by-fs.ts";

export const extractTarImplementation = implementByFs(extractTarInjectable, (_fs, di) => {
  const isLogicalChildPath = di.inject(isLogicalChildPathInjectionToken);

  return async (path, { cwd: folder = dirname(path) } = {}) => {
    const links: (() => Promise<void>)[] = [];

    /** Archives come from anywhere, and must not reach beyond the folder. */
    const within = (wanted: string) => {
      if (wanted !== resolve(folder) && !isLogicalChildPath(folder, wanted)) {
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
        await rm(target, { force: true });
      }

      if (type === "file") {
        await pipeline(entry, createWriteStream(target, { flags: "wx", mode: mode & 0o777 }));
        continue;
      }

      if (type === "link" && linkname) {
        const other = within(join(folder, linkname));
        links.push(() => link(other, target));
      }

      if (type === "symlink" && linkname) {
        within(resolve(dirname(target), linkname));
        links.push(() => symlink(linkname, target));
      }

      entry.resume();
    }

    // Last, so that nothing is written through them.
    for (const create of links) {
      await create();
    }
  };
});
