/*
 * Runs the extraction on real archives in a temporary folder and looks at what is on the disk
 * afterwards. Each test writes its archive anew to the same path, so a later one can be unpacked
 * over the results of an earlier one. The hostile archives are unpacked into the subfolder
 * "inside", so that whatever gets out of it shows up beside the archive.
 */
import { createWriteStream } from "node:fs";
import { readdir, readFile, stat } from "node:fs/promises";
import { join } from "node:path";
import { pipeline } from "node:stream/promises";
import { createGzip } from "node:zlib";
import { type Header, pack } from "tar-stream";
import { beforeEach, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { extractTarInjectable } from "../contracts.ts";
import { fsMainFeature } from "./feature.ts";

let di: Container;
let folder: string;
let archive: string;

beforeEach(async () => {
  ({ main: di } = await connectProcesses({ main: [fsMainFeature], window: [] }));
  folder = await createTemporaryFolder();
  archive = join(folder, "files.tgz");
});

type Entry = { readonly name: string } & Partial<Header>;

const writeArchive = async (...entries: readonly Entry[]) => {
  const archived = pack();

  for (const entry of entries) {
    // A file holds its own name as text, by which a test can tell what it reads. Links have no
    // content.
    archived.entry(entry as Header, entry.linkname ? "" : entry.name);
  }

  archived.finalize();
  await pipeline(archived, createGzip(), createWriteStream(archive));
};

it("unpacks files, folders and links beside the archive, also over earlier ones", async () => {
  // Comes before the file it leads to, so the extraction can't count on the order of the archive.
  const link = { name: "package/link", type: "symlink", linkname: "tool" } as const;

  // The second round meets the file and the link of the first. Its mode has the set-user-ID bit,
  // 0o4000, on top of 0o755.
  for (const mode of [0o644, 0o4755]) {
    await writeArchive(link, { name: "package/tool", mode });
    expect(await di.inject(extractTarInjectable)(archive)).toMatchObject({ isOk: true });
  }

  expect(await readFile(join(folder, "package", "link"), "utf8")).toBe("package/tool");
  // Whoever runs it has the rights of its owner only if the user says so.
  expect((await stat(join(folder, "package", "tool"))).mode & 0o7777).toBe(0o755);
});

it.each<[string, readonly Entry[]]>([
  ["a file", [{ name: "../outside" }]],
  ["a link", [{ name: "link", type: "symlink", linkname: "../.." }]],
  ["a link to a file", [{ name: "link", type: "link", linkname: "../files.tgz" }]],
  [
    "a file behind links",
    [
      { name: "here", type: "symlink", linkname: "." },
      { name: "up", type: "symlink", linkname: "here/.." },
      { name: "up/outside" },
    ],
  ],
])("lets nothing out of the folder by %s", async (_by, entries) => {
  await writeArchive(...entries);

  // The Result is not looked at: the extraction may fail, as long as nothing lands outside.
  await di.inject(extractTarInjectable)(archive, { cwd: join(folder, "inside") });

  expect(await readdir(folder)).toEqual(expect.not.arrayContaining(["outside"]));
  expect(await readdir(join(folder, "inside")).catch(() => [])).not.toContain("link");
});

it("makes no links that lead out of the folder by way of each other", async () => {
  const inside = join(folder, "inside");
  const extract = () => di.inject(extractTarInjectable)(archive, { cwd: inside });

  // By its text "a/b/top/.." is "a/b". Followed on the disk, "top" leads to "inside" and ".." from
  // there to the folder with the archive, which "stolen" would then reach.
  await writeArchive(
    { name: "a/b/top", type: "symlink", linkname: "../.." },
    { name: "up", type: "symlink", linkname: "a/b/top/.." },
    { name: "stolen", type: "link", linkname: "up/files.tgz" },
    { name: "copied-up", type: "link", linkname: "a/b/top" },
  );
  await extract();

  // An update, unpacked over the first
  for (const way of ["up", "copied-up", "a/b/top"]) {
    // Tries to write through each link, and to leave a further link behind it for the next archive
    // to go through.
    await writeArchive(
      { name: `${way}/planted` },
      { name: `${way}/further`, type: "symlink", linkname: "../.." },
    );
    await extract();
    await writeArchive({ name: `${way}/further/planted` });
    await extract();
  }

  expect((await readdir(folder)).toSorted()).toEqual(["files.tgz", "inside"]);
  expect(await readdir(inside)).not.toContain("stolen");
});
