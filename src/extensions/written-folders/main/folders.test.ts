/*
 * Tests the writing of folders on the real file system, each test in a temporary folder of its
 * own. They call the plain functions and not their shared implementations, so a failure shows as a
 * rejection. Besides the content of the folder they look at its parent, where half-written or
 * former folders would be left behind.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { updateFolder, writeWholeFolder } from "./folders.ts";

let parent: string;
/**
 * Doesn't exist when a test starts; only its parent does.
 */
let directory: string;

beforeEach(async () => {
  parent = await mkdtemp(join(tmpdir(), "ostrel-folders-"));
  directory = join(parent, "notes");
  onTestFinished(() => rm(parent, { recursive: true, force: true }));
});

/**
 * Gives the files in the shape that the functions take, so that both can be compared: `b/c.md` in
 * the folder becomes the key "b/c.md". Empty folders don't show up.
 */
const read = async () => {
  const entries = await readdir(directory, { recursive: true, withFileTypes: true });
  const files = entries.filter((entry) => entry.isFile());

  return Object.fromEntries(
    await Promise.all(
      files.map(async ({ name, parentPath }) => {
        const path = join(parentPath, name);

        return [path.slice(directory.length + 1), await readFile(path, "utf8")];
      }),
    ),
  );
};

/** Nothing can be written into a file as if it were a folder. */
const impossible = { "a.md": "new", b: "text", "b/c.md": "text" };

it("writes a folder whole or not at all", async () => {
  await expect(
    writeWholeFolder({ directory, files: impossible, replaces: false }),
  ).rejects.toThrow();
  // Neither the folder nor its unfinished sibling may remain.
  expect(await readdir(parent)).toEqual([]);

  await writeWholeFolder({ directory, files: { "a.md": "old", "b/c.md": "c" }, replaces: false });
  expect(await read()).toEqual({ "a.md": "old", "b/c.md": "c" });
});

it("leaves the older folder as it is when the new one can't be written", async () => {
  await writeWholeFolder({ directory, files: { "a.md": "old" }, replaces: false });

  // Fails while the sibling is written, before the older folder is touched.
  await expect(
    writeWholeFolder({ directory, files: impossible, replaces: true }),
  ).rejects.toThrow();
  await expect(
    writeWholeFolder({ directory, files: { "a.md": "new" }, replaces: false }),
  ).rejects.toThrow("EEXIST");

  // Checked after both failures, since either could have changed the text or left a sibling.
  expect(await read()).toEqual({ "a.md": "old" });
  expect(await readdir(parent)).toEqual(["notes"]);

  // `a.md` goes because the folder is exchanged as a whole, not merged.
  await writeWholeFolder({ directory, files: { "b.md": "new" }, replaces: true });
  expect(await read()).toEqual({ "b.md": "new" });
});

it("brings a folder up to date, and takes away what no longer belongs there", async () => {
  await mkdir(directory);
  // One file that isn't asked for and one whose text differs, so that both removal and replacement
  // happen.
  await writeFile(join(directory, "gone.md"), "old");
  await writeFile(join(directory, "index.md"), "old");

  await updateFolder({ directory, files: { "a.md": "new", "index.md": "new" }, last: "index.md" });

  expect(await read()).toEqual({ "a.md": "new", "index.md": "new" });
});
